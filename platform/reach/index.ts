/** For a view that stays mounted while it is out of use: it can't be heard then. */
export const reach = (live: boolean) =>
  ({
    'aria-hidden': !live,
    importantForAccessibility: live ? 'auto' : 'no-hide-descendants',
  }) as const;

/**
 * How a view that has come to rest out of sight is laid out. A keyboard goes to everything that is drawn, seen or not.
 * Phones keep the places and the scroll positions of what isn't drawn.
 */
export const OUT_OF_SIGHT: 'none' | 'flex' = 'none';
