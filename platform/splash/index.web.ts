/** A page has no splash screen: its ground shows until the first screen stands. */
export const splash = { keep: () => {}, hide: () => {} };
