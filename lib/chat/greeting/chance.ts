/** A uniform source in [0, 1). */
export type Random = () => number;

/** The place in a list of `count` that a random number falls on, whatever the source gives. */
export function randomIndex(count: number, random: Random): number {
  const drawn = random();
  return Number.isFinite(drawn) ? Math.min(count - 1, Math.max(0, Math.floor(drawn * count))) : 0;
}
