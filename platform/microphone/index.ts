import { AudioModule, requestRecordingPermissionsAsync } from 'expo-audio';
import type { Microphone } from './types';

export type { Microphone, MicrophoneStream } from './types';

export const microphone: Microphone = {
  askPermission: async () => (await requestRecordingPermissionsAsync()).granted,
  stream(sampleRate, onBuffer) {
    const phone = new AudioModule.AudioStream({ sampleRate, channels: 1, encoding: 'int16' });
    // The last buffers arrive after the microphone was closed.
    let open = false;
    phone.addListener('audioStreamBuffer', ({ data }) => {
      if (open) onBuffer(new Uint8Array(data));
    });
    return {
      async start() {
        open = true;
        await phone.start();
        // A phone can't call off a start.
        if (!open) phone.stop();
      },
      stop() {
        open = false;
        phone.stop();
      },
    };
  },
};
