/**
 * Links from outside open no screen: any web page can hold one, and would lead a student to where they can lose something.
 * Whoever waits for a share or for the end of a connection hears of its link all the same. An app that a link wakes has
 * to start, and without a path the router would begin with whatever screen it lists first.
 */
export const redirectSystemPath = ({ initial }: { path: string; initial: boolean }): string | null =>
  initial ? '/' : null;
