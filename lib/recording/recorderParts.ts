import type { Store } from '../controls/store';
import type {
  CaptureOperations,
  CaptureState,
  LessonOperations,
  LessonState,
  UploadOperations,
  UploadState,
} from './recorderContext';

/** One of the three parts that make up the recorder. */
interface Part<State, Operations> {
  state: Store<State>;
  operations: Operations;
  /** Begins to listen to the phone. Returns the function that stops it. */
  start(): () => void;
}

export type Capture = Part<CaptureState, CaptureOperations>;

export interface Uploads extends Part<UploadState, UploadOperations> {
  setOffline(offline: boolean): void;
  /** Tries again what waits for a connection. */
  reconnectWaiting(): void;
  /** Takes up the list of the account in use, when it isn't the one at hand. */
  followAccount(): Promise<void>;
}

export interface Lessons extends Part<LessonState, LessonOperations> {
  /** Reads the list of recordings. Never fails. */
  loadRows(): Promise<void>;
  /** A recording has reached the backend: whoever listens to it goes on listening. */
  uploaded(localId: number, recordingId: number): void;
}

/** What the lessons need of the recorder's other parts. */
export interface LessonNeighbours {
  /** A lesson is being recorded, so none can be opened. */
  capturing(): boolean;
  uploads: Pick<Uploads, 'state' | 'setOffline' | 'reconnectWaiting' | 'followAccount'>;
  refreshCards(): void;
}
