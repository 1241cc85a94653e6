import { crumb } from '@/lib/start/crumbs';
import { ANCHOR_HOLD_MS, anchorMoves, anchorOffset, captureAnchor } from './scrollAnchor';
import type { ScrolledList } from './scrolledList';
import { distanceFromLastMessage, jumpTarget, type ListView } from './sentRunway';

/** Holds the place at which somebody reads, while something around it changes. */
export interface ReadersPlace {
  /** The column has another width from now on, and the text wraps anew. */
  hold(): void;
  /** Something was laid out: goes back to the place if it has moved. */
  keep(): void;
  drop(): void;
}

/** The offset that brings a place back; null while that can't be told. */
type FindPlace = () => number | null;

export function createReadersPlace(list: ScrolledList, view: () => ListView): ReadersPlace {
  /** Without an end until something is laid out. */
  let held: { find: FindPlace; until: number | null; callOff: (() => void) | null } | null = null;

  const restsAtEnd = () => list.offset > 0 && Math.abs(distanceFromLastMessage(view())) < 1;

  function findText(): FindPlace | null {
    if (restsAtEnd()) return () => jumpTarget(view());
    const ids = list.rows.map(({ id }) => id);
    const anchor = captureAnchor(list.frames(), ids, list.offset, list.topInset);
    return (
      anchor && (() => anchorOffset(anchor, list.frames(), list.topInset, list.contentH, list.viewportH))
    );
  }

  function holdOn(find: () => FindPlace | null, until: number | null): void {
    if (held?.until === null) return;
    if (held && Date.now() <= held.until) {
      held.until = until;
      return;
    }
    const found = find();
    held = found && { find: found, until, callOff: null };
  }

  return {
    // A covered chat is laid out for its new width when it is seen again.
    hold: () => holdOn(findText, null),
    keep() {
      const hold = held;
      if (!hold || hold.callOff) return;
      hold.until ??= Date.now() + ANCHOR_HOLD_MS;
      if (Date.now() > hold.until) {
        held = null;
        return;
      }
      hold.callOff = list.ports.nextFrame(() => {
        hold.callOff = null;
        const { restingOffset } = list;
        const y = hold.find();
        if (y === null || !anchorMoves(y, restingOffset)) return;
        crumb('chat', 'place-kept', `${Math.round(restingOffset)}→${y}`);
        list.scrollTo(y);
      });
    },
    drop() {
      held?.callOff?.();
      held = null;
    },
  };
}
