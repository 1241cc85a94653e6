import { onAccountChange } from '@/lib/account/activeAccount';
import { createTopic, type Topic } from '@/lib/backend/topics';
import { createStore, type Store } from '@/lib/controls/store';
import { createThreadInMaking, type ThreadInMaking } from '../thread/openThread';
import { type FirstActionPorts, makeFirstAction } from './topicEntry';

/**
 * What the first question or file of a new chat begins: its topic and its thread. A student who goes back meanwhile finds
 * both when they open the subject again.
 */
export interface ChatBeginning {
  thread: ThreadInMaking;
  /** Null until the topic has been made. */
  topic: Store<Topic | null>;
  makePlace: ReturnType<typeof makeFirstAction<Topic>>;
  /** Counts something that needs the topic or the thread, until it has ended. */
  during<Result>(work: Promise<Result>): Promise<Result>;
}

/** By subject. Only those that something is on its way to. */
const underWay = new Map<string, ChatBeginning>();
onAccountChange(() => underWay.clear());

export function beginChat(subjectId: string | undefined, first: number | null): ChatBeginning {
  const topic = createStore<Topic | null>(null);
  const onTopic: FirstActionPorts<Topic>['onTopic'] = (made) => topic.set(made);
  let works = 0;
  const beginning: ChatBeginning = {
    thread: createThreadInMaking(first),
    topic,
    makePlace: makeFirstAction<Topic>({ createTopic, onTopic }),
    async during(work) {
      works += 1;
      if (subjectId && beginning.thread.id.get() === null) underWay.set(subjectId, beginning);
      try {
        return await work;
      } finally {
        works -= 1;
        if (works === 0 && subjectId && underWay.get(subjectId) === beginning) underWay.delete(subjectId);
      }
    },
  };
  return beginning;
}

/** The new chat of a subject that is still being made. */
export function chatUnderWay(subjectId: string): ChatBeginning | null {
  const beginning = underWay.get(subjectId);
  return beginning?.thread.id.get() === null ? beginning : null;
}
