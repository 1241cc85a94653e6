/** With such a link the phone wakes the app when another app has shared something. */
const SHARE_LINK = /^(?:[a-z][a-z0-9+.-]*:\/\/)?\/?share-inbox(?:[/?#]|$)/i;

export const isShareLink = (link: unknown): boolean =>
  typeof link === 'string' && SHARE_LINK.test(link.trim());

/** The share that a link names. */
export function shareLinkId(link: string): string | null {
  const id = /[?&]id=([^&#]*)/.exec(link)?.[1];
  try {
    return id === undefined ? null : decodeURIComponent(id);
  } catch {
    return null;
  }
}
