import { noteAccount } from '@/lib/account/activeAccount';
import { ChunkBatch } from '@/lib/answer/prose/streamPace';
import type { sendChatStream } from '@/lib/backend/chatStream';
import { SignedOutError } from '@/lib/backend/errors';
import {
  READ_RETRY_DELAY_MS,
  readingRefusalOfError,
  readRefusalStep,
  sendReadsFirst,
} from '@/lib/backend/fileReading';
import { attachmentsOnSend, canSend } from '@/lib/chat/composer/sendGate';
import type { DeviceOption } from '@/lib/connectors/phone/deviceTools';
import { studentWentOn } from '@/lib/controls/lateOpening';
import { createStore } from '@/lib/controls/store';
import type { MessageImage } from '@/lib/documents/photos/messageAttachments';
import type { ChatComposer } from '../composer/chatComposer';
import { quoteForSend } from '../composer/quotes';
import type { ComposerAccess, ComposerContent, SavedMessage } from '../drafts/savedMessage';
import type { ReplaceGone } from '../entry/goneChat';
import type { AnswerMode } from '../thread/answerModes';
import { endLimit } from '../thread/chatLimit';
import { type ChatState, changeRow } from '../thread/chatState';
import { noteRunningSend, type RunningSend } from '../thread/runningSends';
import { type ChatRow, isConversationGone } from '../thread/thread';
import { questionCount } from '../thread/unsentMessages';
import { giveBack, showSendFailure } from './sendFailures';
import { type KeepUnsent, type StoredCopy, storedCopy } from './storedCopy';

/** A message that doesn't come from the composer: another try, or a question that was handed over. */
export interface SendOptions {
  q: string;
  mode: AnswerMode;
  /** Without them the composer's attachments go along, and stay there as well. */
  images?: readonly MessageImage[];
  quote?: string;
  /** The failed row that this try replaces. It stays if the message can't be sent now. */
  replaces?: string;
}

/** What a send needs of the screen. */
export interface SendPorts extends ComposerAccess, Pick<ChatComposer, 'giveBack'> {
  composer: () => ComposerContent & { mode: AnswerMode };
  keepUnsent: KeepUnsent;
  /** Where the message goes. Makes the topic of a subject's first chat. */
  place: (conversationId: number | null) => Promise<{
    topicId: number | null;
    conversationId: number | null;
    subjectId?: string;
  }>;
  /** Resolves once the style in which the student wants the answer has reached the backend, or was refused. */
  styleSaved: () => Promise<void>;
  /** What the tutor may ask this phone about. `onLooking` takes the line that says what it looks up. */
  deviceOption: (onLooking: (line: string) => void) => Promise<DeviceOption | null>;
  stream: typeof sendChatStream;
  threadIsRead: () => boolean;
  replaceGone: ReplaceGone;
  /** The message is in the thread: the list lifts it, and the keyboard goes. */
  onAppended: (rowId: string) => void;
  /** The phone's copy of a file that another app had shared may go. Until the answer the message may come back. */
  deleteSharedCopy: (uri: string) => void;
  /** The message has taken more of the budget than an ordinary one. */
  onUsageChanged: () => void;
}

interface Message extends SavedMessage {
  mode: AnswerMode;
  attachmentIds: readonly number[];
}

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, milliseconds);
  });

function messageFrom(
  composer: ComposerContent & { mode: AnswerMode },
  options: SendOptions | undefined,
  text: string | undefined,
): Message {
  const attached = attachmentsOnSend(composer.attachments);
  if (!options) {
    const quote = quoteForSend(composer.quote);
    return {
      q: text ?? composer.text.trim(),
      mode: composer.mode,
      images: attached.message,
      attachmentIds: attached.ids,
      ...(quote && { quote }),
    };
  }
  const { q, mode, quote, images = attached.message } = options;
  const attachmentIds = images.flatMap(({ attachmentId }) => attachmentId ?? []);
  return { q, mode, images, attachmentIds, ...(quote && { quote }) };
}

/**
 * Sends a message and lets its answer grow in the thread: what the composer holds, or `text` in place of what is typed
 * there, or another message altogether. Never rejects: a failure becomes a row, the limit card or a draft.
 */
export async function sendMessage(
  chat: ChatState,
  ports: SendPorts,
  options?: SendOptions,
  text?: string,
): Promise<void> {
  const composer = ports.composer();
  const message = messageFrom(composer, options, text);
  const isPossible = options
    ? !chat.busy.get() && (message.q !== '' || message.attachmentIds.length > 0)
    : canSend(message.q, composer.attachments, chat.busy.get());
  if (chat.locked.get() || !isPossible) return;

  const visit = chat.thread.visit();
  const sameAccount = noteAccount();
  message.sent = {
    // In a thread that hasn't been read, the same may have been asked and answered before.
    questions: ports.threadIsRead() ? questionCount(chat.rows.get()) : Number.MAX_SAFE_INTEGER,
    at: Date.now(),
  };
  const question: ChatRow = {
    id: chat.nextId(),
    role: 'user',
    text: message.q,
    images: message.images,
    sent: message.sent,
  };
  if (message.quote) question.quote = message.quote;
  const reply: ChatRow = { id: chat.nextId(), role: 'assistant', text: '', streaming: true };
  if (!options && sendReadsFirst(composer.attachments)) reply.reading = true;
  const send: RunningSend = {
    visit,
    question,
    mode: message.mode,
    reply: createStore(reply),
    end: createStore<'answered' | 'undone' | null>(null),
    sameAccount,
  };
  studentWentOn();
  noteRunningSend(send);
  chat.rows.set((rows) => [...rows.filter(({ id }) => id !== options?.replaces), question, reply]);
  if (!options) {
    // At once: a letter that is typed right after the press belongs to the next message.
    ports.fillComposer({ text: '', quote: null, attachments: [] });
  }
  const copy = storedCopy(ports.keepUnsent, message, visit.id());
  ports.onAppended(question.id);

  const changeReply = (change: (row: ChatRow) => ChatRow) => {
    send.reply.set(change);
    changeRow(chat, reply.id, () => send.reply.get());
  };

  let answered = false;
  const batch = new ChunkBatch((piece) => {
    answered = true;
    copy.drop();
    changeReply((row) => ({ ...row, text: row.text + piece }));
  });
  try {
    await post(ports, send, message, copy, (piece) => batch.push(piece), changeReply);
    batch.flush();
    if (!answered) throw new Error('The reply was empty.');
    changeReply(({ streaming, reading, looking, ...row }) => ({ ...row, mode: message.mode }));
    for (const { uri } of message.images) if (uri) ports.deleteSharedCopy(uri);
    if (visit.isShown()) endLimit(chat, ports);
  } catch (error) {
    batch.flush();
    send.failure = error;
    const { mode, attachmentIds, ...unsent } = message;
    const takeUnsent = () => {
      copy.drop();
      return unsent;
    };
    if (isConversationGone(error) && (await ports.replaceGone(visit, takeUnsent))) return;
    // The message of a student who has signed out is nobody else's to see.
    if (!sameAccount()) return;
    if (visit.isShown()) {
      showSendFailure(chat, ports, { question: question.id, reply: reply.id }, unsent, mode, error);
    } else {
      copy.drop();
      await giveBack(chat, ports, visit, unsent);
    }
  } finally {
    copy.drop(); // it has arrived, or stands where the student finds it
    send.end.set(send.reply.get().streaming ? 'undone' : 'answered');
    if (message.attachmentIds.length > 0 || message.mode === 'expert') ports.onUsageChanged();
  }
}

/** Posts the message until the backend has read the files that it is about. */
async function post(
  ports: SendPorts,
  { visit, sameAccount }: RunningSend,
  message: Message,
  copy: StoredCopy,
  onChunk: (text: string) => void,
  changeReply: (change: (row: ChatRow) => ChatRow) => void,
): Promise<void> {
  // A style that is chosen from now on is for the next question. Its thread may be the one that this question makes.
  await ports.styleSaved();
  await visit.entered();
  // The backend makes the thread of a first message. Until it has, nothing else may make one.
  const endTurn = visit.id() === null ? await visit.turnToMake() : () => {};
  copy.moveTo(visit.id());
  const name = (conversationId: number) => {
    visit.name(conversationId);
    copy.moveTo(conversationId);
    endTurn();
  };
  try {
    // The question is drawn before anything else is done for it: the press that sent it may not hold the app.
    await wait(0);
    const place = await ports.place(visit.id());
    if (place.conversationId !== null) name(place.conversationId);
    const device = await ports.deviceOption((looking) => changeReply((row) => ({ ...row, looking })));
    const started = Date.now();
    for (;;) {
      if (!sameAccount()) throw new SignedOutError();
      try {
        await ports.stream(
          message.q,
          visit.id(),
          onChunk,
          name,
          place.topicId,
          place.subjectId,
          null,
          message.mode,
          message.attachmentIds,
          message.quote,
          device,
        );
        return;
      } catch (error) {
        const refusal = readingRefusalOfError(error);
        if (!refusal || readRefusalStep(refusal, Date.now() - started) === 'stop') throw error;
      }
      changeReply((row) => ({ ...row, reading: true }));
      await wait(READ_RETRY_DELAY_MS);
    }
  } finally {
    endTurn();
  }
}
