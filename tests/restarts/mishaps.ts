const WHATS = [
  'the app ends',
  'the connection breaks',
  'the server fails',
  'another student signs in',
  'the session lapses and another student signs in',
] as const;

/** What befalls one step of a road: a change of what the phone stores, or a request. */
export interface Mishap {
  what: (typeof WHATS)[number];
  /** Whether the step has had its effect by then. */
  when: 'before' | 'after';
  step: string;
}

const isRequest = (step: string): boolean => /^[A-Z]+ \//.test(step);

/** Storage fails before it has stored anything, and a server that fails has done nothing. Only a reply can get lost. */
const canHappen = ({ what, when, step }: Mishap): boolean =>
  what === 'the server fails'
    ? when === 'before' && isRequest(step)
    : what !== 'the connection breaks' || when === 'before' || isRequest(step);

export const mishapsAt = (step: string): Mishap[] =>
  WHATS.flatMap((what) => [
    { what, when: 'before' as const, step },
    { what, when: 'after' as const, step },
  ]).filter(canHappen);

/** Gives each step a name that it has in every walk, whatever ids are in it and whatever runs beside it. */
export function createStepNames(): (step: string) => string {
  const counts = new Map<string, number>();
  return (step) => {
    const plain = step.replace(/(?<=\/files\/)[^/]+|@.*|\d+/g, '*');
    const count = (counts.get(plain) ?? 0) + 1;
    counts.set(plain, count);
    return `${plain} #${count}`;
  };
}
