import { onAccountChange } from '../account/activeAccount';

/**
 * What stands in the forms of the hub's pages, by a name of its own. Such a page is built anew when the window becomes
 * wide or narrow, and takes from here what was being typed.
 */
export const hubDrafts = new Map<string, unknown>();
onAccountChange(() => hubDrafts.clear());
