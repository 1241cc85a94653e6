import { getNotionStatus } from '@/lib/backend/notion';
import { createStatusStore } from './statusStore';

export const notionStore = createStatusStore(getNotionStatus);
