/** Browsers go by the `cache` of a request, and would ask another site's server for leave to send a header. */
export const KEPT_NOWHERE: Record<string, string> = {};

/** The text of a whole reply. */
export const textOfReply = (reply: Response): Promise<string> => reply.text();
