export interface PlaylistProgress {
  playing: boolean;
  currentIndex: number;
  trackCount: number;
}

export interface PlaylistStatus extends PlaylistProgress {
  buffering: boolean;
  /** The present track can be heard at once. False when the last one has been played to its end. */
  loaded: boolean;
}

/** Sounds that follow each other without a gap. More can be added while they play. */
export interface Playlist {
  /** A file of the app's. */
  add(file: string): void;
  play(): void;
  skipTo(index: number): void;
  /** Ends what plays and forgets all tracks. */
  clear(): void;
  status(): PlaylistStatus;
  /** `finished`: the last track there was has just ended, or nothing can be heard any more. */
  onStatus(listener: (progress: PlaylistProgress, finished: boolean) => void): void;
  /** Ends it for good. */
  release(): void;
}
