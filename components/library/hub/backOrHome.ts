/** The launch route, which decides the first screen. */
export const HOME_HREF = '/';

interface BackRouter {
  canGoBack(): boolean;
  back(): void;
  replace(path: typeof HOME_HREF): void;
}

/** For a screen that may have been opened by its address, with nothing to go back to. */
export function backOrHome(router: BackRouter): void {
  if (router.canGoBack()) router.back();
  else router.replace(HOME_HREF);
}
