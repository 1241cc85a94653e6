/** A test's phone: whether other apps can share files with it. */
export const shareModule = { inbox: 'file:///inbox/' as string | null };

export const shareInboxFolder = (): string | null => shareModule.inbox;
