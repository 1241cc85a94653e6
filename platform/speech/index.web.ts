import type { Speech, SpeechEngine } from './types';

export type { Speech, SpeechEngine, SpeechOptions, SystemVoice } from './types';

const synthesis = 'speechSynthesis' in window ? window.speechSynthesis : null;
// The first question makes a browser look for its voices. It has none until it tells of a change, and many never do.
synthesis?.getVoices();

const engine = (browser: SpeechSynthesis): SpeechEngine => ({
  maxLength: 32_767,
  speak(text, { language, voice, rate, onStart, onBoundary, onDone, onError }) {
    const utterance = new SpeechSynthesisUtterance(text);
    utterance.lang = language;
    utterance.voice = browser.getVoices().find(({ voiceURI }) => voiceURI === voice) ?? null;
    utterance.rate = rate;
    utterance.onstart = onStart;
    utterance.onboundary = ({ name, charIndex }) => {
      if (name !== 'sentence') onBoundary(charIndex);
    };
    utterance.onend = onDone;
    utterance.onerror = onError;
    browser.speak(utterance);
  },
  async stop() {
    browser.cancel();
  },
  // None is called a plain one: there is no better one that the student could install.
  voices: async () =>
    browser.getVoices().map(({ voiceURI, name, lang }) => ({
      identifier: voiceURI,
      name,
      language: lang,
      quality: 'Enhanced',
    })),
});

const found = synthesis && engine(synthesis);

export const speech: Speech = {
  engine: () => (synthesis && synthesis.getVoices().length > 0 ? found : null),
  onChange(listener) {
    synthesis?.addEventListener('voiceschanged', listener);
    return () => synthesis?.removeEventListener('voiceschanged', listener);
  },
};
