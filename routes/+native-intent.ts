import { isReturnLink } from '@/lib/connectors/returnLinks';

/** A link by which a connection returns to the app is taken by whoever waits for it, and leads to no screen. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  if (!isReturnLink(path)) return path;
  return initial ? '/' : null;
}
