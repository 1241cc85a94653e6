/** How a lesson is recorded. */
export interface RecordingPreset {
  extension: string;
  outputFormat: 'mpeg4';
  audioEncoder: 'aac';
  sampleRate: number;
  numberOfChannels: number;
  /** Bits per second. */
  bitRate: number;
  isMeteringEnabled: boolean;
  /** In bytes. A recording ends by itself before its file gets larger. */
  maxFileSize: number;
  /** "document" is where nothing goes by itself. */
  directory: 'document';
}

/**
 * How a recording has ended without `stop`: the student has pressed Stop in the phone's notification, the file has reached
 * its size, or the phone has given up.
 */
export type RecordingEnd = 'stopped' | 'full' | 'failed';

/** What the recorder says about itself. Its two flags come from different places and may disagree. */
export interface RecorderReading {
  isRecording: boolean;
  /** The phone's sound has started anew, and what was being recorded is lost. */
  mediaServicesDidReset: boolean;
  /** False once it has given up. */
  canRecord: boolean;
  nativeIsRecording: boolean;
  nativeSeconds: number;
}

/** Records from the microphone into a file of the app's, one after the other. */
export interface Recorder {
  /** Asks the student when the system hasn't yet. */
  requestPermission(): Promise<boolean>;
  /** Makes ready for a new file. */
  prepare(): Promise<void>;
  /** Begins, or goes on after a pause. */
  record(): void;
  pause(): void;
  /** Resolves when the file is whole. */
  stop(): Promise<void>;
  /** Seconds recorded so far. */
  seconds(): number;
  /** The file's address, from `prepare` on. */
  uri(): string | null;
  reading(): RecorderReading;
  /** The microphone's level in dBFS. */
  meter(): number | null;
  /** Called at once when a recording ends without `stop`, also behind other apps, where the app's timers rest. */
  onEnd(listener: (end: RecordingEnd) => void): void;
}
