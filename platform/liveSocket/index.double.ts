import type { OpenSocket, SocketEvents } from './types';

export type { LiveSocket, OpenSocket, SocketEvents } from './types';

/** A socket as a test sees it from the backend's side. */
export interface TestSocket {
  address: string;
  token: string;
  isOpen: boolean;
  /** What the app has sent: text frames as they were read, and the number of bytes of the others. */
  sent: unknown[];
  open(): void;
  say(frame: object): void;
  play(bytes: Uint8Array): void;
  close(): void;
}

/** Every socket that was asked for, the latest last. */
export const sockets: TestSocket[] = [];

export const openSocket: OpenSocket = (address, token, events: SocketEvents) => {
  const socket: TestSocket = {
    address,
    token,
    isOpen: false,
    sent: [],
    open() {
      socket.isOpen = true;
      events.opened();
    },
    say: (frame) => events.text(JSON.stringify(frame)),
    play: (bytes) => events.bytes(bytes),
    close() {
      if (!socket.isOpen && socket.sent.at(-1) === 'closed') return;
      socket.isOpen = false;
      socket.sent.push('closed');
      events.closed();
    },
  };
  sockets.push(socket);
  return {
    send(frame) {
      if (socket.isOpen) socket.sent.push(typeof frame === 'string' ? JSON.parse(frame) : frame.length);
    },
    close: socket.close,
  };
};
