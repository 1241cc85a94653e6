import { type ComponentType, useEffect, useState } from 'react';
import { splash } from '@/platform/splash';
import { glyphFonts } from './glyphFonts';

type LoadScreen = () => Promise<ComponentType>;

const loaded = new Map<LoadScreen, ComponentType>();

/**
 * Loads a screen's code when the screen is first opened, so that the first screen of the app doesn't wait for all the
 * others. Built on state rather than React's own lazy loading, which holds each first opening back for 300 ms.
 * `load` is a constant of the route's file: it is also the key under which the screen is kept.
 */
export function LazyScreen({ load }: { load: LoadScreen }) {
  const [Screen, setScreen] = useState(() => loaded.get(load) ?? null);
  const [failure, setFailure] = useState<unknown>(null);
  useEffect(() => {
    if (loaded.has(load)) return;
    let shown = true;
    Promise.all([load(), glyphFonts]).then(
      ([screen]) => {
        loaded.set(load, screen);
        if (shown) setScreen(() => screen);
      },
      (error) => {
        splash.hide();
        if (shown) setFailure(error);
      },
    );
    return () => {
      shown = false;
    };
  }, [load]);
  // Not before the first screen stands, or a bare ground would show between the two.
  useEffect(() => {
    if (Screen) splash.hide();
  }, [Screen]);
  if (failure) throw failure;
  return Screen && <Screen />;
}
