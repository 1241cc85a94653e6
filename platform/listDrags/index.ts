export interface ListDrags {
  began: () => void;
  /** Nothing moves any more. */
  rested: () => void;
}

/** Phones tell of drags through the list's own events. */
export const onListDrags =
  (_list: unknown, _drags: ListDrags): (() => void) =>
  () => {};
