import { framing } from './framing';
import type { OpenSocket } from './types';

export type { LiveSocket, OpenSocket, SocketEvents } from './types';

/** A phone's socket takes headers, which the types of browsers don't know. */
type PhoneSocket = new (
  address: string,
  protocols: undefined,
  options: { headers: Record<string, string> },
) => WebSocket;

export const openSocket: OpenSocket = (address, token, events) => {
  const headers = { Authorization: `Bearer ${token}` };
  return framing(new (WebSocket as unknown as PhoneSocket)(address, undefined, { headers }), events);
};
