export type Reply = Readonly<Record<string, unknown>>;

/** What a server sent as an object, or null when it is anything else. A list counts as anything else. */
export const objectOf = (value: unknown): Reply | null =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Reply) : null;

/** The objects of a list; no list gives none. */
export const objectsOf = (value: unknown): Reply[] =>
  Array.isArray(value) ? value.map(objectOf).filter((row) => row !== null) : [];

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const textOrNull = (value: unknown): string | null => textOf(value) || null;

/** Only addresses that a browser may open: a link from a server is never run as a script. */
export const webAddressOrNull = (value: unknown): string | null =>
  /^https?:\/\//i.test(textOf(value)) ? textOf(value) : null;
