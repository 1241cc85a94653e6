import { createStore, type Store } from '@/lib/controls/store';
import { FOCUS_FLASH_MS, FOCUS_SETTLE_MS, focusScrollY } from './chatSearch';
import {
  OPENING_SCREENS,
  ROW_GAP,
  RowHeights,
  type RowRange,
  type RowSpan,
  rangeAround,
  rangeOf,
  rowsNear,
  spanOf,
} from './drawnRows';
import type { ChatListMoves, OpenChat } from './openChat';
import { createOpenPin, REVEAL_CAP_MS } from './openPin';
import {
  ANCHOR_HOLD_MS,
  anchorMoves,
  anchorOffset,
  captureAnchor,
  isScrollReset,
  type RowFrame,
  type ScrollAnchor,
} from './scrollAnchor';
import {
  distanceFromLastMessage,
  JUMP_FOLLOW_MS,
  JUMP_THRESHOLD,
  jumpFollows,
  jumpTarget,
  liftSent,
  RUNWAY_SETTLE_MS,
  RUNWAY_TRIM_MS,
  SLOW_DRAG,
  settleRunway,
  trimRunway,
} from './sentRunway';
import type { ChatRow } from './thread';

/** The list on the screen. */
export interface ScrollPorts {
  scrollTo(y: number, animated: boolean): void;
  /** Without animation. */
  scrollToEnd(): void;
  /** Draws other rows than before; without hurry where nobody sees them yet. */
  drawRows(span: RowSpan, hurry: boolean): void;
  /** Runs a step once the views have been laid out. Returns the function that calls it off. */
  nextFrame(step: () => void): () => void;
}

type ScrolledChat = Pick<OpenChat, 'rows' | 'busy' | 'listHidden' | 'jumpShown' | 'entry'>;

/** How the list of messages moves by itself, and how it gives way to the student. */
export interface ThreadScroll extends ChatListMoves {
  /** Empty room under the last message, for an answer to grow into; in points. */
  runway: Pick<Store<number>, 'get' | 'subscribe'>;
  /** The row that a search has led to, while it is highlighted. */
  flashed: Pick<Store<string | null>, 'get' | 'subscribe'>;
  /** Which rows are drawn, and the height of those before and after them. */
  drawn(rows: readonly ChatRow[], span: RowSpan): RowRange & { above: number; below: number };

  /** The list's own measures: the room that the header takes, the column's width, and whether the keyboard is open. */
  placed(topInset: number, columnWidth: number, keyboardShown: boolean): void;
  laidOut(viewportH: number): void;
  rowLaidOut(id: string, height: number): void;
  contentResized(contentH: number): void;
  scrolled(offset: number): void;
  dragBegan(): void;
  /** `velocity` is the finger's, up or down. */
  dragEnded(velocity: number): void;
  /** The list has come to rest after it was flung. */
  rested(): void;
  /** Begins to watch the chat. Returns the function that ends everything. */
  start(): () => void;
}

export function createThreadScroll(chat: ScrolledChat, ports: ScrollPorts): ThreadScroll {
  const { busy, listHidden, jumpShown } = chat;
  const heights = new RowHeights();
  const runway = createStore(0);
  const flashed = createStore<string | null>(null);
  const timers = new Map<string, ReturnType<typeof setTimeout>>();

  // As the list was last seen, in points.
  let topInset = 0;
  let viewportH = 0;
  /** Without the keyboard. */
  let tallestViewport = 0;
  let keyboardShown = false;
  let columnWidth: number | null = null;
  let offset = 0;
  let contentH = 0;

  let span: RowSpan = null;
  /** Until then, growth is followed after a jump to the latest message. */
  let followUntil = 0;
  /** The message that was sent and is on its way to the top. */
  let rising: string | null = null;
  /** The runway has grown for it, and is not laid out yet. */
  let awaitsRunway = false;
  /** The message that rises as soon as the opened thread is shown. */
  let risesNext: string | null = null;
  /** The place that is kept while the column's width changes. */
  let held: { anchor: ScrollAnchor; until: number; callOff: (() => void) | null } | null = null;
  /** The backend's id of the message that a search has led to. */
  let wanted = chat.entry.focusMessage ?? null;
  let isLookingFor: number | null = null;

  const after = (name: string, delay: number, step: () => void) => {
    clearTimeout(timers.get(name));
    timers.set(name, setTimeout(step, delay));
  };
  const stop = (name: string) => clearTimeout(timers.get(name));

  const pin = createOpenPin({
    scrollToEnd: ports.scrollToEnd,
    setHidden(hidden) {
      listHidden.set(hidden);
      if (hidden) return;
      drawAround();
      if (risesNext !== null) lift(risesNext);
    },
  });

  const view = () => ({ offset, viewportH, contentH, runway: runway.get() });
  const range = () => rangeOf(chat.rows.get(), span, heights, viewportH);
  const topOf = (at: number) => topInset + heights.sum(chat.rows.get(), 0, at);

  function setRunway(room: number): void {
    contentH += room - runway.get();
    runway.set(room);
  }

  function draw(next: RowSpan, hurry: boolean): void {
    span = next;
    ports.drawRows(next, hurry);
  }

  /** Draws the rows that may soon come into view. */
  function drawAround(): void {
    if (listHidden.get() || viewportH === 0) return;
    const rows = chat.rows.get();
    const drawn = range();
    const next = rangeAround(drawn, rows, heights, viewportH, offset - topInset);
    if (next.from !== drawn.from || next.to !== drawn.to) draw(spanOf(rows, next), false);
  }

  /** Scrolls there in sight of the student, from nearby where the way would be long. */
  function glide(y: number): void {
    const way = y - offset;
    if (Math.abs(way) > 2 * viewportH) ports.scrollTo(y - Math.sign(way) * viewportH, false);
    ports.scrollTo(y, true);
  }

  function lookForEnd(): void {
    const isFar = distanceFromLastMessage(view()) > JUMP_THRESHOLD;
    // On the way there the button would only blink.
    if (!isFar || (Date.now() >= followUntil && !listHidden.get())) jumpShown.set(isFar);
  }

  // The reader's place, while the column's width changes

  function frames(): Map<string, RowFrame> {
    const rows = chat.rows.get();
    const { from, to } = range();
    const found = new Map<string, RowFrame>();
    let y = topOf(from);
    for (const row of rows.slice(from, to)) {
      const height = heights.of(row);
      if (heights.isMeasured(row)) found.set(row.id, { y, height });
      y += height + ROW_GAP;
    }
    return found;
  }

  function dropPlace(): void {
    held?.callOff?.();
    held = null;
  }

  function keepPlace(): void {
    const hold = held;
    if (!hold || hold.callOff) return;
    if (Date.now() > hold.until) {
      held = null;
      return;
    }
    hold.callOff = ports.nextFrame(() => {
      hold.callOff = null;
      const y = anchorOffset(hold.anchor, frames(), topInset, contentH, viewportH);
      if (y === null || !anchorMoves(y, offset)) return;
      ports.scrollTo(y, false);
      offset = y;
    });
  }

  function widthChanged(): void {
    if (pin.armed) return;
    const until = Date.now() + ANCHOR_HOLD_MS;
    if (held) {
      held.until = until;
      return;
    }
    const ids = chat.rows.get().map(({ id }) => id);
    const anchor = captureAnchor(frames(), ids, offset, topInset);
    if (anchor) held = { anchor, until, callOff: null };
  }

  // A message that was sent, and the room for its answer

  function lift(rowId: string): void {
    letGo();
    rising = rowId;
    draw(null, true);
  }

  /** A step on the way up: the runway grows first, and its layout brings the next step. */
  function rise(): void {
    if (awaitsRunway) return;
    const rows = chat.rows.get();
    const at = rows.findIndex(({ id }) => id === rising);
    if (at < 0) {
      rising = null;
      return;
    }
    if (!rows.slice(range().from, at + 1).every((row) => heights.isMeasured(row))) return;
    const step = liftSent({ top: topOf(at), topInset, contentH, tallestViewport, runway: runway.get() });
    if (step.kind === 'grow') {
      awaitsRunway = true;
      setRunway(step.runway);
      return;
    }
    rising = null;
    glide(step.y);
  }

  function settle(afterGesture: boolean): void {
    if (rising !== null) return;
    const step = settleRunway({ ...view(), streaming: busy.get() });
    if (step.kind === 'drop') setRunway(0);
    if (step.kind !== 'scrollThenDrop' || !afterGesture) return;
    ports.scrollTo(step.y, true);
    after('settle', RUNWAY_SETTLE_MS, () => {
      if (!busy.get() && rising === null) setRunway(0);
    });
  }

  function sendChanged(): void {
    stop('trim');
    if (busy.get()) return;
    settle(false);
    after('trim', RUNWAY_TRIM_MS, () => {
      if (busy.get() || rising !== null) return;
      const needed = trimRunway({ ...view(), viewportH: keyboardShown ? tallestViewport : viewportH });
      if (needed < runway.get()) setRunway(needed);
    });
  }

  // The message that a search has led to

  function lookFor(serverId: number, at: number): void {
    const rows = chat.rows.get();
    wanted = null;
    isLookingFor = serverId;
    listHidden.set(true);
    after('show', REVEAL_CAP_MS, () => listHidden.set(false));
    after('find', FOCUS_SETTLE_MS, find);
    const y = heights.sum(rows, 0, at);
    draw(spanOf(rows, rowsNear(rows, heights, viewportH, y, OPENING_SCREENS)), true);
  }

  function find(): void {
    const rows = chat.rows.get();
    const at = rows.findIndex(({ serverId }) => serverId === isLookingFor);
    const row = rows[at];
    // Its layout brings another try.
    if (!row || !heights.isMeasured(row)) return;
    stopLooking();
    offset = focusScrollY(topOf(at), topInset);
    ports.scrollTo(offset, false);
    flashed.set(row.id);
    after('flash', FOCUS_FLASH_MS, () => flashed.set(null));
    drawAround();
  }

  function stopLooking(): void {
    if (isLookingFor === null) return;
    isLookingFor = null;
    stop('find');
    stop('show');
    listHidden.set(false);
  }

  /** Something else moves the list from now on. */
  function letGo(): void {
    followUntil = 0;
    risesNext = null;
    stopLooking();
    pin.release();
    dropPlace();
  }

  return {
    runway,
    flashed,
    drawn(rows, drawnSpan) {
      const { from, to } = rangeOf(rows, drawnSpan, heights, viewportH);
      const above = heights.sum(rows, 0, from) - ROW_GAP;
      const below = heights.sum(rows, to, rows.length) - ROW_GAP;
      return { from, to, above, below };
    },
    release() {
      letGo();
      rising = null;
      setRunway(0);
    },
    opened(rows) {
      const at = wanted === null ? -1 : rows.findIndex(({ serverId }) => serverId === wanted);
      if (wanted !== null && at >= 0) {
        lookFor(wanted, at);
        return;
      }
      if (rows.length === 0) return;
      draw(null, true);
      pin.arm();
      if (rows.at(-1)?.streaming) risesNext = rows.at(-2)?.id ?? null;
    },
    lift,
    jumpToLatest() {
      jumpShown.set(false);
      draw(null, true);
      glide(jumpTarget(view()));
      followUntil = Date.now() + JUMP_FOLLOW_MS;
    },
    placed(inset, width, keyboard) {
      topInset = inset;
      keyboardShown = keyboard;
      if (width === columnWidth) return;
      heights.width = width;
      if (columnWidth !== null) widthChanged();
      columnWidth = width;
    },
    laidOut(height) {
      viewportH = height;
      tallestViewport = Math.max(tallestViewport, height);
      keepPlace();
    },
    rowLaidOut(id, height) {
      heights.measure(id, height);
      keepPlace();
      if (isLookingFor !== null) after('find', FOCUS_SETTLE_MS, find);
      // The browser tells of the whole content first, and then of its rows.
      if (rising !== null) after('rise', 0, rise);
    },
    contentResized(height) {
      contentH = height;
      awaitsRunway = false;
      lookForEnd();
      if (pin.contentChanged()) return;
      if (rising !== null) after('rise', 0, rise);
      else if (jumpFollows({ now: Date.now(), until: followUntil, streaming: busy.get() })) {
        ports.scrollTo(jumpTarget(view()), true);
      } else keepPlace();
    },
    scrolled(y) {
      const isReset = isScrollReset(offset, y);
      offset = y;
      if (isReset) keepPlace();
      lookForEnd();
      drawAround();
    },
    dragBegan() {
      letGo();
      rising = null;
    },
    dragEnded(velocity) {
      if (Math.abs(velocity) < SLOW_DRAG) settle(true);
    },
    rested: () => settle(true),
    start() {
      const unsubscribe = busy.subscribe(sendChanged);
      return () => {
        unsubscribe();
        dropPlace();
        pin.dispose();
        for (const name of timers.keys()) stop(name);
      };
    },
  };
}
