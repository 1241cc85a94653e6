import { type ComponentType, useEffect, useState } from 'react';

/**
 * Loads a screen's code when the screen is first opened, so that the first screen of the app doesn't wait for all the
 * others. Built on state rather than React's own lazy loading, which holds each first opening back.
 */
export function lazyScreen(load: () => Promise<ComponentType>): ComponentType {
  let Loaded: ComponentType | null = null;
  return function LazyScreen() {
    const [Screen, setScreen] = useState(() => Loaded);
    const [failure, setFailure] = useState<unknown>(null);
    useEffect(() => {
      if (Loaded) return;
      let shown = true;
      load().then(
        (screen) => {
          Loaded = screen;
          if (shown) setScreen(() => screen);
        },
        (error) => shown && setFailure(error),
      );
      return () => {
        shown = false;
      };
    }, []);
    if (failure) throw failure;
    return Screen && <Screen />;
  };
}
