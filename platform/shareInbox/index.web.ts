/** No other app can share files with a page. Journeys put a phone's inbox here, in the page's own storage. */
export const shareInboxFolder = (): string | null =>
  (globalThis as { quoloShareInbox?: string }).quoloShareInbox ?? null;
