import { getNotionStatus } from '../backend/notion';
import { createStatusStore } from './statusStore';

export const notionStore = createStatusStore(getNotionStatus);
