import { getAvailableVoicesAsync, maxSpeechInputLength, speak, stop } from 'expo-speech';
import type { Speech, SpeechEngine } from './types';

export type { Speech, SpeechEngine, SpeechOptions, SystemVoice } from './types';

const engine: SpeechEngine = {
  maxLength: maxSpeechInputLength,
  speak(text, { onBoundary, ...options }) {
    speak(text, {
      ...options,
      // The package's types give it a browser's event; a phone sends its own.
      onBoundary: (event: unknown) => onBoundary((event as { charIndex: number }).charIndex),
    });
  },
  stop,
  voices: getAvailableVoicesAsync,
};

export const speech: Speech = { engine: () => engine, onChange: () => () => {} };
