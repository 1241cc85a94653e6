import { getConversationMessages } from '@/lib/backend/threads';
import type { ChatComposer } from '../composer/chatComposer';
import type { SentMessage } from '../drafts/savedMessage';
import { threadMadeFor } from '../entry/unheardThread';
import { type AskedQuestion, askedIn, findQuestion, isAwaited } from '../thread/askedQuestion';
import type { ChatState } from '../thread/chatState';
import { type ChatRow, historyItems, rowIds } from '../thread/thread';
import type { HistoryPorts } from '../thread/threadHistory';
import { askedAgain, dropAnswered } from '../thread/unsentMessages';
import type { SentQuestion } from './answerInThread';
import { retryOf, type SendOptions, type SendPorts } from './sendMessage';

/** Questions that may have arrived although the phone never heard of it. */
interface ArrivedQuestions
  extends Pick<SendPorts, 'cameBack' | 'readThread'>,
    Pick<HistoryPorts, 'findThread' | 'onRead'> {}

type FailedQuestion = SentQuestion & Required<Pick<ChatRow, 'failed'>>;

interface ArrivedPorts {
  composer: Pick<ChatComposer, 'slot'>;
  topicId: () => number | null;
}

/** `waitFor` waits for the answer to what stands in the composer, or to a message that didn't seem to go. */
export function createArrivedQuestions(
  chat: ChatState,
  { composer, topicId }: ArrivedPorts,
  waitFor: (failed?: SendOptions) => void,
): ArrivedQuestions {
  const failedRows = () =>
    chat.rows.get().filter((row): row is FailedQuestion => Boolean(row.failed && row.sent));

  function cameBack(): SentMessage | undefined {
    const slot = composer.slot();
    const [message, ...others] = slot.returned();
    if (!message || others.length > 0 || slot.text() !== message.q) return undefined;
    return slot.images().every(({ key }) => message.keys.includes(key)) ? message : undefined;
  }

  const readThread: SendPorts['readThread'] = async (visit, topic, question) => {
    const id = visit.id();
    if (id !== null) return historyItems(await getConversationMessages(id), rowIds());
    if (topic === null) return null;
    const made = await threadMadeFor(askedIn(question), topic);
    if (!made) return null;
    if (visit.id() === null) visit.name(made.id);
    return made.rows;
  };

  return {
    cameBack,
    readThread,
    async findThread(visit) {
      const [question] = failedRows();
      if (question) await readThread(visit, topicId(), question);
    },
    onRead(thread, stillOpen) {
      dropAnswered(composer.slot(), thread);
      const isOpen = (asked: AskedQuestion): boolean =>
        isAwaited(asked.at) && findQuestion(asked, thread)?.answer === null;
      const message = cameBack();
      // Mostly the answer is there a moment after the chat has opened.
      if (message && stillOpen && isOpen(askedAgain(composer.slot(), message))) waitFor();
      for (const row of failedRows()) if (isOpen(askedIn(row))) waitFor(retryOf(row, row.failed));
    },
  };
}
