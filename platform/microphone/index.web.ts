import type { Microphone } from './types';

export type { Microphone, MicrophoneStream } from './types';

/** Runs beside the page: gathers a tenth of a second and hands it over as 16-bit samples. */
const GATHERER = `registerProcessor('samples', class extends AudioWorkletProcessor {
  gathered = new Int16Array(sampleRate / 10);
  length = 0;
  process([[channel]]) {
    for (const value of channel ?? []) {
      this.gathered[this.length++] = Math.max(-1, Math.min(1, value)) * 32767;
      if (this.length < this.gathered.length) continue;
      this.port.postMessage(this.gathered.slice().buffer);
      this.length = 0;
    }
    return true;
  }
});`;

export const microphone: Microphone = {
  async askPermission() {
    try {
      const asked = await navigator.mediaDevices.getUserMedia({ audio: true });
      for (const track of asked.getTracks()) track.stop();
      return true;
    } catch {
      return false; // refused, or there is no microphone
    }
  },
  stream(sampleRate, onBuffer) {
    let close = () => {};
    let turn = 0;
    return {
      async start() {
        close();
        turn += 1;
        const mine = turn;
        const source = await navigator.mediaDevices.getUserMedia({
          audio: { channelCount: 1, echoCancellation: true, noiseSuppression: true },
        });
        const context = new AudioContext({ sampleRate });
        const end = () => {
          for (const track of source.getTracks()) track.stop();
          void context.close();
        };
        const code = URL.createObjectURL(new Blob([GATHERER], { type: 'text/javascript' }));
        await context.audioWorklet.addModule(code);
        URL.revokeObjectURL(code);
        if (mine !== turn) return end();
        const gatherer = new AudioWorkletNode(context, 'samples', { numberOfOutputs: 0 });
        gatherer.port.onmessage = ({ data }) => {
          if (mine === turn) onBuffer(new Uint8Array(data));
        };
        context.createMediaStreamSource(source).connect(gatherer);
        close = end;
      },
      stop() {
        turn += 1;
        close();
        close = () => {};
      },
    };
  },
};
