/** Null: there is no layout in a test. */
export const brokenLines = (_text: unknown): string[] | null => null;
