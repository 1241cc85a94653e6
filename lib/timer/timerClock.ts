const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Whole seconds as minutes and seconds: "25:00", "100:00". */
export const fmt = (seconds: number): string =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;

// A running timer holds the moment that its figure is counted from, never a count of its own: so it is right again at
// once after the phone has slept. Moments are in milliseconds since the epoch.

/** What remains until `endsAt`. A started second counts in full. */
export const secondsLeft = (endsAt: number, now: number): number =>
  Math.max(0, Math.ceil((endsAt - now) / 1000));

/** What has passed since `zeroAt`. A started second doesn't count. */
export const secondsElapsed = (zeroAt: number, now: number): number =>
  Math.max(0, Math.floor((now - zeroAt) / 1000));

/** When a countdown with so many seconds left ends, or when a stopwatch with so many stood at zero. */
export const anchorFor = (mode: 'pomo' | 'stopwatch', seconds: number, now: number): number =>
  mode === 'pomo' ? now + seconds * 1000 : now - seconds * 1000;
