export type StatusBarStyle = 'light-content' | 'dark-content';

/** Puts a style on the status bar. The reason is for diagnostics. */
type Applier = (style: StatusBarStyle, reason: string) => void;

/**
 * Decides between light and dark icons on the status bar: the theme's, or light ones while a dark viewer fills the
 * screen. The system changes the style by itself now and then, so the wanted one is applied again after such moments.
 */
export function createStatusBarSync() {
  let applier: Applier | null = null;
  let themeStyle: StatusBarStyle | null = null;
  let lightHolds = 0;

  const wanted = (): StatusBarStyle | null => (lightHolds > 0 ? 'light-content' : themeStyle);

  const reassert = (reason: string): void => {
    const style = wanted();
    if (style) applier?.(style, reason);
  };

  return {
    wanted,
    reassert,
    /** Returns the function that uninstalls the applier, unless another one has taken its place. */
    install(next: Applier): () => void {
      applier = next;
      return () => {
        if (applier === next) applier = null;
      };
    },
    setTheme(style: StatusBarStyle): void {
      themeStyle = style;
      reassert('theme');
    },
    /** Keeps light icons until the returned function is called; further calls of it do nothing. */
    holdLight(name: string): () => void {
      lightHolds += 1;
      reassert(`${name}-open`);
      let held = true;
      return () => {
        if (!held) return;
        held = false;
        lightHolds -= 1;
        reassert(`${name}-close`);
      };
    },
    /** Runs a system picker, the camera or a browser, which all leave the status bar in a style of their own. */
    async afterSystemUI<Result>(name: string, action: () => Promise<Result>): Promise<Result> {
      try {
        return await action();
      } finally {
        reassert(name);
      }
    },
  };
}

export const statusBarSync = createStatusBarSync();
