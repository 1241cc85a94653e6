/** Phones fit a text by themselves. */
export const keepFitted =
  (_text: unknown, _smallest: number): (() => void) =>
  () => {};
