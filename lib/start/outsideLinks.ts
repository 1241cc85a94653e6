import { isShareLink } from '@/lib/documents/share/shareLink';
import { isReturnLink } from '../connectors/returnLinks';

/**
 * Which screen a link from outside opens. What another app shared and the end of a connection open none: whoever waits
 * for them hears of them, and the student stays where they were. An app that such a link wakes has to start all the
 * same, and without a path the router would begin with whatever screen it lists first.
 */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  if (!isShareLink(path) && !isReturnLink(path)) return path;
  return initial ? '/' : null;
}
