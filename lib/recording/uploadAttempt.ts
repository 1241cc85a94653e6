import { t } from '@/i18n';
import { parseBackendDate } from '@/i18n/dates';
import { noteAccount } from '../account/activeAccount';
import { ApiError, isUnreachable, SignedOutError, unreachable, userMessage } from '../backend/errors';
import {
  confirmRecording,
  createRecording,
  createRecordingFlags,
  deleteUnsavedRecording,
  linkConversationRecording,
  listRecordingFlags,
  listRecordings,
} from '../backend/recordings';
import { putUploadBytes } from '../backend/requests';
import { createTopic } from '../backend/topics';
import { NEW_TOPIC_TITLE } from '../chat/topicEntry';
import { showAlert } from '../controls/dialogs';
import { RECORDING_CONTENT_TYPE } from './captureRules';
import { discardLocalRecordingFile, rememberLocalRecordingFile } from './localRecordingFiles';
import type { PendingList } from './pendingList';
import { type LessonOrigin, orphanFor, type PendingRecording } from './pendingRecordings';
import { type PendingUploadResult, runPendingUpload } from './pendingUpload';
import { runFlagSend, unsentFlags } from './recordingFlags';
import { recordingFailureMessage } from './recordingWords';

/** "left": another student has signed in, so that the result is nobody's. */
export type AttemptOutcome = PendingUploadResult | { stage: 'left' };

interface Surroundings {
  list: PendingList;
  refreshCards(): void;
  onProgress(sent: number, total: number): void;
}

/** Fails when the backend has made up its mind that the sound isn't there. */
async function confirmArrival(recordingId: number, transferBroke: boolean): Promise<void> {
  const reply = (await confirmRecording(recordingId)) as { status?: string; failure_code?: unknown } | null;
  if (reply?.status !== 'failed') return;
  const failure = new Error(recordingFailureMessage(reply.failure_code));
  // The sound was lost on the way: that waits for a better connection, and not for the student.
  throw transferBroke ? unreachable(failure) : failure;
}

/** What hangs on the backend's id of a recording: its place in the chat, and the moments marked in it. */
function introducer(
  { flags }: PendingRecording,
  mine: <Result>(request: () => Promise<Result>) => Promise<Result>,
  refreshCards: () => void,
) {
  /** A recording whose sound never came is made anew under another id, and then both are due again. */
  let linked: number | null = null;
  let flagged: number | null = null;

  async function link(recordingId: number, origin: LessonOrigin | null): Promise<void> {
    if (!origin || linked === recordingId) return;
    try {
      await mine(() => linkConversationRecording(origin.conversationId, recordingId));
      linked = recordingId;
      refreshCards();
    } catch {
      // Tried once more when the recording has arrived.
    }
  }

  async function sendFlags(recordingId: number, unsent = flags, known: typeof flags = []): Promise<void> {
    flagged = recordingId;
    const ports = {
      post: (id: number, batch: typeof flags) => mine(() => createRecordingFlags(id, batch)),
      list: (id: number) => mine(() => listRecordingFlags(id)),
    };
    const result = await runFlagSend(ports, recordingId, unsent, known);
    if (result.stage === 'failed') showAlert(t('recorder.flags_not_saved'), result.message);
  }

  return {
    link,
    sendFlags,
    /** Makes good what an attempt that the phone cut short has left undone. */
    async complete(recordingId: number, origin: LessonOrigin | null): Promise<void> {
      await link(recordingId, origin);
      if (flagged === recordingId || flags.length === 0) return;
      const listed = await mine(() => listRecordingFlags(recordingId)).catch(() => null);
      if (listed) await sendFlags(recordingId, unsentFlags(flags, [], listed), listed);
    },
  };
}

/** Tries once to bring a waiting recording to the backend. Never fails. */
export async function attemptUpload(
  entry: PendingRecording,
  { list, refreshCards, onProgress }: Surroundings,
): Promise<AttemptOutcome> {
  const { localId, uri } = entry;
  const sameAccount = noteAccount();
  /** A lesson must never land in the account of whoever signs in next. */
  const mine = async <Result>(request: () => Promise<Result>): Promise<Result> => {
    if (!sameAccount()) throw new SignedOutError();
    return request();
  };
  const { link, sendFlags, complete } = introducer(entry, mine, refreshCards);
  let { recordingId, origin } = entry;
  let transferBroke = false;

  const introduce = (id: number, title: string | null) => {
    recordingId = id;
    list.patch(localId, { recordingId: id, title, mintTried: false });
    refreshCards();
    void link(id, origin);
    void sendFlags(id);
  };

  // It reads as uploading again.
  if (entry.failure !== null) list.patch(localId, { failure: null, waiting: false });

  if (!origin && entry.newChatSubject !== null) {
    try {
      const subject = entry.newChatSubject;
      const topic = await mine(() => createTopic(subject, NEW_TOPIC_TITLE));
      if (topic.conversation_id != null) {
        origin = { topicId: topic.id, conversationId: topic.conversation_id };
      }
      list.patch(localId, { origin, newChatSubject: null });
    } catch (error) {
      if (!sameAccount()) return { stage: 'left' };
      return { stage: 'failed', recordingId, message: userMessage(error), offline: isUnreachable(error) };
    }
  }

  if (recordingId === null && entry.mintTried) {
    // Not finding out only means that the recording is made anew.
    const rows = await mine(listRecordings).catch(() => []);
    const orphan = orphanFor(entry, rows, list.entries.get(), parseBackendDate);
    if (orphan) introduce(orphan.id, orphan.title);
  }

  const result = await runPendingUpload(
    {
      mint: (seconds) => mine(() => createRecording(seconds)),
      minted: introduce,
      put: (address, file) =>
        mine(() => putUploadBytes(address, file, RECORDING_CONTENT_TYPE, onProgress)).catch((error) => {
          transferBroke = error instanceof ApiError && error.status === 0;
          throw error;
        }),
      confirm: (id) => mine(() => confirmArrival(id, transferBroke)),
      statusOf: async (id) => (await mine(listRecordings)).find((row) => row.id === id)?.status ?? null,
      discard: (id) => mine(() => deleteUnsavedRecording(id)),
      offline: isUnreachable,
    },
    { ...entry, recordingId },
  );
  if (!sameAccount()) return { stage: 'left' };
  if (result.stage === 'failed') return result;
  if (result.stage === 'uploaded') await complete(result.recordingId, origin);
  if (entry.shared) await discardLocalRecordingFile(uri);
  else await rememberLocalRecordingFile(result.recordingId, uri);
  return result;
}
