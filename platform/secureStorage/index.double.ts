import { createMemoryStore } from '../storage/memory';

export const secureStorage = createMemoryStore();
