import { dropPress } from '../press';

/** As long as phones wait, in milliseconds. */
const HOLD_MS = 500;
/** A finger that rests still moves a little, in pixels. */
const SLACK = 10;

type PressPoint = { clientX: number; clientY: number; button?: number; isPrimary?: boolean };

/** The press in progress. There is one at a time. */
let held: { timer: ReturnType<typeof setTimeout>; x: number; y: number } | undefined;

function letGo(): void {
  clearTimeout(held?.timer);
  held = undefined;
}

/** What a text needs to answer a press that is held: React Native for browsers listens for none on texts. */
export const longPress = (answer: () => void) => ({
  onPointerDown: ({ clientX, clientY, button, isPrimary }: PressPoint) => {
    letGo();
    if (button !== 0 || isPrimary === false) return;
    const timer = setTimeout(() => {
      held = undefined;
      // The finger is still down. What it lets go of must not count as pressed.
      dropPress();
      answer();
    }, HOLD_MS);
    held = { timer, x: clientX, y: clientY };
  },
  onPointerMove: ({ clientX, clientY }: PressPoint) => {
    if (held && Math.hypot(clientX - held.x, clientY - held.y) > SLACK) letGo();
  },
  onPointerUp: letGo,
  onPointerCancel: letGo,
  onPointerLeave: letGo,
});
