// A row whose menu is open is lifted out of its list: a copy stands above the scrim, and the card that
// the row shares with its neighbours is drawn in two pieces around the gap.

export const LIFT_RADIUS = 22;
export const LIFT_SCALE = 0.96;

export function liftScale(progress: number, reduceMotion: boolean): number {
  'worklet';
  return reduceMotion ? 1 : 1 - (1 - LIFT_SCALE) * progress;
}

export type LiftGapPieces = {
  above: { top: number; height: number } | null;
  /** Runs to the end of the card. */
  below: { top: number } | null;
};

/** The two pieces of the card, or null while it is whole or the row's place isn't known. */
export function liftGapPieces(
  ids: readonly string[],
  liftedId: string | null | undefined,
  place: { y: number; h: number } | null | undefined,
  hairline = 1,
): LiftGapPieces | null {
  const position = liftedId == null ? -1 : ids.indexOf(liftedId);
  if (position < 0 || !place) return null;
  return {
    above: position === 0 ? null : { top: -hairline, height: place.y + hairline },
    below: position === ids.length - 1 ? null : { top: place.y + place.h },
  };
}

/** Whether the divider above a row touches the lifted one, whose position is -1 when there is none. */
export function dividerHiddenByLift(position: number, liftedPosition: number): boolean {
  return liftedPosition >= 0 && (position === liftedPosition || position === liftedPosition + 1);
}
