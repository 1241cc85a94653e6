/** Null: phones report the lines of a text themselves, with its layout. */
export const brokenLines = (_text: unknown): string[] | null => null;
