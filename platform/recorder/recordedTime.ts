/** What the phone's clocks show, in milliseconds. */
export interface PhoneClocks {
  /** 0 while no recording is ready. */
  recorder(): number;
  timeOfDay(): number;
  /** Is never put right, and rests while the phone sleeps. */
  steady(): number;
}

/**
 * How much has been recorded. Android's recorder counts by the time of day, and phones put that right now and then, also in
 * the middle of a lesson: what it has moved by itself since the last look is taken out again. In a pause the recorder's
 * clock stands, and so does this one, however long the phone sleeps.
 */
export function createRecordedTime(clocks: PhoneClocks): () => number {
  const look = () => ({
    recorder: clocks.recorder(),
    timeOfDay: clocks.timeOfDay(),
    steady: clocks.steady(),
  });
  let recorded = 0;
  let last = look();
  return () => {
    const now = look();
    const counted = now.recorder - last.recorder;
    const moved = now.timeOfDay - last.timeOfDay - (now.steady - last.steady);
    if (now.recorder === 0) recorded = 0;
    else if (counted !== 0) recorded += Math.max(0, counted - moved);
    last = now;
    return recorded;
  };
}
