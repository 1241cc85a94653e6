import { useEffect, useState } from 'react';

/** Returns a function that says whether the screen is still open, for whatever comes back late. */
export function useStillOpen(): () => boolean {
  const [screen] = useState({ open: true, isOpen: () => screen.open });
  useEffect(() => {
    screen.open = true;
    return () => {
      screen.open = false;
    };
  }, [screen]);
  return screen.isOpen;
}
