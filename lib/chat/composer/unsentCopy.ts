import { appState } from '@/platform/appState';
import { joinTexts, type SavedMessage } from '../drafts/savedMessage';
import { type ChatState, unsentIn } from '../thread/chatState';
import type { ChatComposer } from './chatComposer';

/**
 * The phone may end the app at any time, and then only what is stored is left. So messages that did not go have one
 * stored copy for as long as the thread shows them, and so has, while the student is away, what is typed in a chat that
 * has no thread yet. Returns the function that ends it.
 */
export function keepUnsentCopy(
  chat: ChatState,
  composer: Pick<ChatComposer, 'text' | 'slot' | 'keepUnsent'>,
): () => void {
  let kept = '';
  let letGo = () => {};

  function atRisk(thread: number | null): SavedMessage | null {
    const unsent = unsentIn(chat);
    // What is typed into a thread is stored anyway, and so is what was shared into a new chat.
    const isStored = thread !== null || composer.slot().storedAt() !== null;
    const typed = isStored || appState.current() === 'active' ? '' : composer.text.get();
    const q = joinTexts(typed, unsent?.q ?? '');
    return unsent || q !== '' ? { images: [], ...unsent, q } : null;
  }

  function keep(): void {
    const thread = chat.thread.id.get();
    const message = atRisk(thread);
    const now = JSON.stringify([thread, message]);
    if (now === kept || !chat.sameAccount()) return;
    kept = now;
    letGo();
    letGo = message ? composer.keepUnsent(message, thread) : () => {};
  }

  const stops = [
    appState.onChange(keep),
    chat.rows.subscribe(keep),
    chat.limit.subscribe(keep),
    chat.thread.id.subscribe(keep),
  ];
  return () => {
    for (const stop of stops) stop();
    letGo();
  };
}
