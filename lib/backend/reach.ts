import { textOfReply } from '@/platform/replies';
import { unreachable } from './errors';

/**
 * Fetches, and says in the app's own terms when no reply came. Browsers make a request wait for an earlier one to the
 * same address, to share its reply; here the earlier one may be another student's, so nothing is shared or kept.
 */
export async function reach(address: string, request: RequestInit): Promise<Response> {
  try {
    return await fetch(address, { cache: 'no-store', ...request });
  } catch (cause) {
    throw unreachable(cause);
  }
}

/** The whole text of a reply. A connection that drops in the middle of it counts as no reply. */
export async function textOf(response: Response): Promise<string> {
  try {
    return await textOfReply(response);
  } catch (cause) {
    throw unreachable(cause);
  }
}
