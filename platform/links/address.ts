/** Addresses that would run inside the app when opened. */
const RUNS_INSIDE = /^\s*(javascript|data|blob|vbscript|file):/i;

/** A link from outside the app may be opened unless its address would run inside it. */
export const mayOpen = (address: string): boolean => !RUNS_INSIDE.test(address.replace(/[\s\p{Cc}]/gu, ''));
