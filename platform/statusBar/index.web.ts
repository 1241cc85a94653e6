export type StatusBarStyle = 'light-content' | 'dark-content';

/** A page has no status bar. */
export const setStatusBarStyle = (_style: StatusBarStyle): void => {};
