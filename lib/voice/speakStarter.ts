export interface SpeakStarterPorts {
  /** Shows the live conversation in a thread. */
  open(conversationId: number): void;
  /** Makes a thread in the topic. */
  create(topicId: number): Promise<number>;
  /** No thread could be made. */
  fail(error: unknown): void;
}

/** Starts live conversations. A second start while a thread is being made would make another one, and does nothing. */
export function speakStarter(
  ports: SpeakStarterPorts,
): (topicId: number, conversationId: number | null) => Promise<void> {
  let creating = false;
  return async (topicId, conversationId) => {
    if (conversationId !== null) return ports.open(conversationId);
    if (creating) return;
    creating = true;
    let made: number;
    try {
      made = await ports.create(topicId);
    } catch (error) {
      return ports.fail(error);
    } finally {
      creating = false;
    }
    ports.open(made);
  };
}
