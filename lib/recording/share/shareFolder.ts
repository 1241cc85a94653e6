import { files } from '@/platform/files';

/** In the phone's cache. It holds the one file that is being shared. */
export const SHARE_FOLDER = 'recording-share/';

const folder = (): string => files.cacheFolder + SHARE_FOLDER;

/** Takes away what a share may have left behind. */
export const clearShareFolder = (): Promise<void> => files.remove(folder());

/** Gives the folder's address, with a slash at its end. */
export async function emptyShareFolder(): Promise<string> {
  await clearShareFolder();
  await files.makeFolder(folder());
  return folder();
}
