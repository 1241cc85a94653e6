import { onAccountChange } from './activeAccount';

const deleted = new Set<string>();
/** Whoever signs in again has an account after all. */
onAccountChange((account) => void (account !== null && deleted.delete(account)));

/** Whatever is still being saved for this account has no owner any more. */
export const noteDeletedAccount = (account: string): void => void deleted.add(account);

/** Whether the account was deleted since the app began. */
export const isDeletedAccount = (account: string | null): boolean => account !== null && deleted.has(account);
