import { AudioModule, type AudioRecorder, type NativeAudioModule } from 'expo-audio';

let microphones: Pick<AudioRecorder, 'getAvailableInputs'> | null = null;

/** The package tells of microphones alone. Wireless headphones have one, and so have most with a wire. */
function wearsHeadset(): boolean {
  try {
    // The package's types for browsers know another recorder.
    const { AudioRecorder } = AudioModule as unknown as NativeAudioModule;
    microphones ??= new AudioRecorder({ extension: '.m4a' });
    return microphones.getAvailableInputs().some(({ type }) => type !== 'MicrophoneBuiltIn');
  } catch {
    return false; // the sound plays on, then
  }
}

/**
 * Without headphones, Android goes on over the loudspeaker, in the middle of a library, and the package lets it. Asked with
 * every report of a player, this says whether they have gone while it played.
 */
export function createHeadsetWatch(): (plays: boolean) => boolean {
  let wore = false;
  return (plays) => {
    const before = wore;
    wore = plays && wearsHeadset();
    return before && plays && !wore;
  };
}
