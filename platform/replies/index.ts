/**
 * Goes along with each request. A phone stores replies, and gives one student what another has read from the same address:
 * its `fetch` knows no `cache`, and the network layer below goes by the header. To look for cookies it would load its whole
 * browser with the first request.
 */
export const KEPT_NOWHERE = { credentials: 'omit', headers: { 'Cache-Control': 'no-store' } } as const;
