import type { ChatRow } from '@/lib/chat/thread/thread';

/** What one side has said in a live conversation before the other went on. Never changed: a longer one is another one. */
export interface LiveTurn {
  key: string;
  who: 'student' | 'quolo';
  text: string;
  /** The student cut this reply off. */
  interrupted: boolean;
  /** Arrived in one piece: nothing is added to it. */
  whole: boolean;
}

type Turns = readonly LiveTurn[];

/** The next words of a turn, as they were recognised. */
export function appendFragment(
  turns: Turns,
  who: LiveTurn['who'],
  text: string,
  nextKey: () => string,
): Turns {
  if (text === '') return turns;
  const last = turns.at(-1);
  // After a reply that was cut off comes another one, even when nothing was heard in between.
  if (!last || last.who !== who || last.whole || last.interrupted) {
    return [...turns, { key: nextKey(), who, text, interrupted: false, whole: false }];
  }
  return [...turns.slice(0, -1), { ...last, text: last.text + text }];
}

/** Something that the tutor adds to the conversation, such as cards. */
export const appendWhole = (turns: Turns, text: string, nextKey: () => string): Turns =>
  text === '' ? turns : [...turns, { key: nextKey(), who: 'quolo', text, interrupted: false, whole: true }];

/** Marks the tutor's last spoken turn as cut off. */
export function markInterrupted(turns: Turns): Turns {
  const cut = turns.findLast(({ who, whole }) => who === 'quolo' && !whole);
  if (!cut || cut.interrupted) return turns;
  return turns.map((turn) => (turn === cut ? { ...turn, interrupted: true } : turn));
}

/** The turns that the thread, as the backend has it, doesn't end with yet. */
export function unsavedTurns(
  rows: readonly Pick<ChatRow, 'role' | 'text' | 'spoken'>[],
  turns: Turns,
): LiveTurn[] {
  const said = turns.filter(({ text }) => text.trim() !== '');
  const saved = rows.filter(({ spoken }) => spoken);
  function isSaved(turn: LiveTurn | undefined, { role, text }: (typeof saved)[number]): boolean {
    if (turn?.who === 'student') return role === 'user' && turn.text.trim() === text.trim();
    // Of a reply that broke off, the backend keeps more than was shown.
    return turn !== undefined && role === 'assistant' && text.trim().startsWith(turn.text.trim());
  }
  for (let count = Math.min(saved.length, said.length); count > 0; count--) {
    if (saved.slice(-count).every((row, at) => isSaved(said[at], row))) return said.slice(count);
  }
  return said;
}
