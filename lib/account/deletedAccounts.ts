const deleted = new Set<string>();

/** Whatever is still being saved for this account has no owner any more. */
export const noteDeletedAccount = (account: string): void => void deleted.add(account);

/** Whether the account was deleted since the app began. */
export const isDeletedAccount = (account: string | null): boolean => account !== null && deleted.has(account);
