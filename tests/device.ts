import type { BrowserContext } from '@playwright/test';
import type { Backend } from '../dev-backend';

/** Opens the app as a student who signed in on this device before. */
export async function signedIn(context: BrowserContext, backend: Backend, email: string): Promise<void> {
  const session = backend.signIn(email);
  const stored = {
    quolo_token: session.access_token,
    quolo_supabase_refresh_token: session.refresh_token,
    quolo_account: backend.student(email).account.id,
  };
  await context.addInitScript((values) => {
    // Once for each browser context: what the app does with its session afterwards stands.
    if (localStorage.getItem('signed-in-before')) return;
    localStorage.setItem('signed-in-before', '1');
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  }, stored);
}

/** Gives the browser a voice that reads a word every 80 ms. Those that run by themselves have none. */
export async function withVoice(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    class Utterance {
      onboundary?: (event: { name: string; charIndex: number }) => void;
      onend?: () => void;
      constructor(readonly text: string) {}
    }
    let reading: ReturnType<typeof setInterval>;
    const voice = { voiceURI: 'test', name: 'Test', lang: 'en-GB', default: true, localService: true };
    const synthesis = Object.assign(new EventTarget(), {
      getVoices: () => [voice],
      cancel: () => clearInterval(reading),
      speak(utterance: Utterance) {
        const words = [...utterance.text.matchAll(/\S+/g)];
        clearInterval(reading);
        reading = setInterval(() => {
          const word = words.shift();
          if (word) return utterance.onboundary?.({ name: 'word', charIndex: word.index });
          clearInterval(reading);
          utterance.onend?.();
        }, 80);
      },
    });
    Object.defineProperty(window, 'speechSynthesis', { value: synthesis });
    Object.defineProperty(window, 'SpeechSynthesisUtterance', { value: Utterance });
  });
}
