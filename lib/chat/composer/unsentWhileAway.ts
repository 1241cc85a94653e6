import { appState } from '@/platform/appState';
import { joinTexts } from '../drafts/savedMessage';
import { type ChatState, unsentIn } from '../thread/chatState';
import type { ChatComposer } from './chatComposer';

/**
 * The phone may end the app in the background at any time, also after a message that failed there. So what would be lost
 * is kept for the next run while the student is away. Returns the function that ends it.
 */
export function keepUnsentWhileAway(
  chat: ChatState,
  composer: Pick<ChatComposer, 'text' | 'keepUnsent'>,
): () => void {
  let letGo = () => {};
  function keep(): void {
    letGo();
    letGo = () => {};
    if (appState.current() === 'active') return;
    const unsent = unsentIn(chat);
    // What is typed into a thread is stored anyway.
    const typed = chat.thread.id.get() === null ? composer.text.get() : '';
    const q = joinTexts(typed, unsent?.q ?? '');
    if (unsent || q !== '') letGo = composer.keepUnsent({ images: [], ...unsent, q });
  }
  const stops = [appState.onChange(keep), chat.busy.subscribe(keep)];
  return () => {
    for (const stop of stops) stop();
    letGo();
  };
}
