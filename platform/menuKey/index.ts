/** Phones have no such key: holding a thing opens its menu there. */
export const onMenuKey =
  (_view: unknown, _open: () => void): (() => void) =>
  () => {};
