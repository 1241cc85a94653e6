import { crumb } from '@/lib/start/crumbs';
import { ANCHOR_HOLD_MS, anchorMoves, anchorOffset, captureAnchor, type ScrollAnchor } from './scrollAnchor';
import type { ScrolledList } from './scrolledList';

/** Holds the place at which somebody reads, while the text around it wraps anew. */
export interface ReadersPlace {
  /** The column has another width from now on. */
  hold(): void;
  /** Something was laid out: goes back to the place if it has moved. */
  keep(): void;
  drop(): void;
}

export function createReadersPlace(list: ScrolledList): ReadersPlace {
  let held: { anchor: ScrollAnchor; until: number; callOff: (() => void) | null } | null = null;

  return {
    hold() {
      const until = Date.now() + ANCHOR_HOLD_MS;
      if (held) {
        held.until = until;
        return;
      }
      const ids = list.rows.map(({ id }) => id);
      const anchor = captureAnchor(list.frames(), ids, list.offset, list.topInset);
      if (anchor) held = { anchor, until, callOff: null };
    },
    keep() {
      const hold = held;
      if (!hold || hold.callOff) return;
      if (Date.now() > hold.until) {
        held = null;
        return;
      }
      hold.callOff = list.ports.nextFrame(() => {
        hold.callOff = null;
        const { topInset, contentH, viewportH, offset } = list;
        const y = anchorOffset(hold.anchor, list.frames(), topInset, contentH, viewportH);
        if (y === null || !anchorMoves(y, offset)) return;
        crumb('chat', 'place-kept', `${Math.round(offset)}→${y}`);
        list.scrollTo(y);
      });
    },
    drop() {
      held?.callOff?.();
      held = null;
    },
  };
}
