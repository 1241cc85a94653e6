/** The app's own player for sound that arrives in pieces. A build may come without it. */
export interface StreamPlayer {
  /** Gets ready for a reply of 16-bit sound with one channel. False when it can't. */
  start(sampleRate: number): boolean;
  /** Begins to count the pieces of a new reply. */
  beginTurn(): void;
  /** Plays a piece, in base64, after those before it. False when it wasn't taken. */
  play(base64: string): boolean;
  /** Falls silent at once. */
  flush(): number;
  stop(): void;
  /** Everything there was has been played; `played` counts the reply's pieces so far. */
  addListener(event: 'onDrained', listener: (drained: { played: number }) => void): { remove(): void };
}
