import { createMemoryStore } from './memory';

export type { KeyValueStore } from './types';

export const storage = createMemoryStore();
