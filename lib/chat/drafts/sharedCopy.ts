/** Whether a file is the app's copy of what another app has shared. It goes when nothing needs it any more. */
export const isShareCopy = (uri: string): boolean => uri.includes('/share-in/');
