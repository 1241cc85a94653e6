import type { Microphone } from './types';

export type { Microphone, MicrophoneStream } from './types';

/** A test's microphone. */
export const testMicrophone = {
  allowed: true,
  open: false,
  /** Lets it hear something; what comes while it is closed is lost. */
  hear(samples: Uint8Array) {
    if (testMicrophone.open) deliver(samples);
  },
  reset() {
    Object.assign(testMicrophone, { allowed: true, open: false });
  },
};

let deliver: (samples: Uint8Array) => void = () => {};

export const microphone: Microphone = {
  askPermission: async () => testMicrophone.allowed,
  stream(_sampleRate, onBuffer) {
    deliver = onBuffer;
    return {
      async start() {
        testMicrophone.open = true;
      },
      stop() {
        testMicrophone.open = false;
      },
    };
  },
};
