/**
 * Browsers make a request wait for an earlier one to the same address, to share its reply. A header would have them ask
 * another site's server for leave to send it.
 */
export const KEPT_NOWHERE = { cache: 'no-store', headers: {} } as const;

/** The text of a whole reply. */
export const textOfReply = (reply: Response): Promise<string> => reply.text();

/** All bytes of a reply. */
export const bytesOfReply = async (reply: Response): Promise<Uint8Array> =>
  new Uint8Array(await reply.arrayBuffer());
