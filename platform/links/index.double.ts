import { mayOpen } from './address';

export { mayOpen } from './address';

export const opened: string[] = [];

const open = async (address: string): Promise<void> => {
  if (!mayOpen(address)) throw new Error('This kind of link is not opened.');
  opened.push(address);
};

const listeners = new Set<(address: string) => void>();

/** Another app opens a link in this one. */
export function arrive(address: string): void {
  for (const listener of [...listeners]) listener(address);
}

export const links = {
  open,
  openInApp: open,
  openSystemSettings: async (): Promise<void> => {},
  onArrival(listener: (address: string) => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
