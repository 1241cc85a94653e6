import { mayOpen } from './address';

export { mayOpen } from './address';

export const opened: string[] = [];

const open = async (address: string): Promise<void> => {
  if (!mayOpen(address)) throw new Error('This kind of link is not opened.');
  opened.push(address);
};

export const links = { open, openInApp: open, openSystemSettings: async (): Promise<void> => {} };
