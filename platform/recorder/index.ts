import { requireNativeModule } from 'expo';
import { type NativeAudioModule, requestRecordingPermissionsAsync } from 'expo-audio';
import type { Recorder, RecordingPreset } from './types';

export type { Recorder, RecorderReading, RecordingPreset } from './types';

/** The package makes recorders for components alone, whose recordings end with them. */
const audio = requireNativeModule<NativeAudioModule>('ExpoAudio');

export function createRecorder(preset: RecordingPreset): Recorder {
  const native = new audio.AudioRecorder(preset as Partial<typeof preset>);
  /** Set when Android has given up a recording by itself. The recorder's own status doesn't tell. */
  let lost: 'reset' | 'ended' | null = null;
  native.addListener('recordingStatusUpdate', ({ id, hasError, error }) => {
    // The end of a recording that was stopped comes with the recorder's id.
    if (hasError && !id) lost = error?.includes('media server') ? 'reset' : 'ended';
  });
  return {
    requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
    async prepare() {
      // A start that failed halfway leaves it ready, and Android makes none ready twice.
      if (native.getStatus().canRecord) await native.stop();
      lost = null;
      await native.prepareToRecordAsync();
    },
    record: () => native.record(),
    pause: () => native.pause(),
    stop: () => native.stop(),
    seconds: () => native.currentTime,
    uri: () => native.uri,
    reading() {
      const { isRecording, canRecord, mediaServicesDidReset } = native.getStatus();
      return {
        isRecording: isRecording && lost === null,
        mediaServicesDidReset: mediaServicesDidReset === true || lost === 'reset',
        canRecord: canRecord && lost === null,
        nativeIsRecording: native.isRecording,
        nativeSeconds: native.currentTime,
      };
    },
    meter: () => native.getStatus().metering ?? null,
  };
}
