/** Tells a tap on the list from the start of a drag. */
export interface ListTap {
  start(): void;
  drag(): void;
  /** Whether the touch was a tap. */
  end(): boolean;
}

export function listTap(): ListTap {
  let tapping = false;
  return {
    start() {
      tapping = true;
    },
    drag() {
      tapping = false;
    },
    end() {
      const tapped = tapping;
      tapping = false;
      return tapped;
    },
  };
}
