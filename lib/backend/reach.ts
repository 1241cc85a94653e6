import { unreachable } from './errors';

/** Fetches, and says in the app's own terms when no reply came. */
export async function reach(address: string, request: RequestInit): Promise<Response> {
  try {
    return await fetch(address, request);
  } catch (cause) {
    throw unreachable(cause);
  }
}

/** The whole text of a reply. A connection that drops in the middle of it counts as no reply. */
export async function textOf(response: Response): Promise<string> {
  try {
    return await response.text();
  } catch (cause) {
    throw unreachable(cause);
  }
}
