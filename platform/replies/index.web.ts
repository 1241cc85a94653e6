/** The text of a whole reply. */
export const textOfReply = (reply: Response): Promise<string> => reply.text();
