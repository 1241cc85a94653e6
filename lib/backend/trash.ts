import { deleteRecording, RECORDING, type Recording, restoreRecording } from './recordings';
import { isObject } from './replyBody';
import { rowsOf } from './replyFields';
import { authedRequest } from './requests';
import { deleteTopic, restoreTopic, type Topic, topicsOf } from './topics';

/** For how many days a deleted topic or recording can be brought back. */
export const TRASH_RETENTION_DAYS = 30;

export interface TrashListing {
  topics: Topic[];
  recordings: Recording[];
  /** After how many days the backend deletes for good. */
  purge_after_days: number;
}

export type TrashItem = { kind: 'topic'; item: Topic } | { kind: 'recording'; item: Recording };

const isTrashListing = (reply: unknown): reply is TrashListing =>
  isObject(reply) &&
  Array.isArray(reply.topics) &&
  Array.isArray(reply.recordings) &&
  typeof reply.purge_after_days === 'number';

export async function listTrash(): Promise<TrashListing> {
  const reply = await authedRequest('/trash');
  // Shown as it came, a half-read listing would look as if things were gone for good.
  if (!isTrashListing(reply)) {
    throw new Error("Recently Deleted came back in a shape this version of Quolo can't read.");
  }
  return { ...reply, topics: topicsOf(reply.topics), recordings: rowsOf(reply.recordings, RECORDING) };
}

export async function restoreTrashItem({ kind, item }: TrashItem): Promise<void> {
  await (kind === 'topic' ? restoreTopic(item.id) : restoreRecording(item.id));
}

export async function deleteTrashItemPermanently({ kind, item }: TrashItem): Promise<void> {
  await (kind === 'topic' ? deleteTopic(item.id) : deleteRecording(item.id));
}
