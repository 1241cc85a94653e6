/**
 * Browsers make a request wait for an earlier one to the same address, to share its reply. A header would have them ask
 * another site's server for leave to send it.
 */
export const KEPT_NOWHERE = { cache: 'no-store', headers: {} } as const;
