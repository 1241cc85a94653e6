export interface ListDrags {
  began: () => void;
  /** Nothing moves any more. */
  rested: () => void;
}
