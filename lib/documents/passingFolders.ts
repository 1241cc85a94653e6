import { attemptAll } from '@/lib/controls/attemptAll';
import { files } from '@/platform/files';

/** Folders of files that are needed for a moment only. The phone may clear them; a student who leaves takes them along. */
const PASSING_FOLDERS = [
  /** Copies of files that can't be read where they were picked, and in browsers of all that were chosen. */
  'picked',
  'chosen',
  /** The latest export of each kind. */
  'file-export',
  'summary-pdf',
  /** The document that another app got last. */
  'handed-out',
  /** What the tutor said in a live conversation. */
  'speak',
] as const;

/** Its address, with a slash at its end. */
export const passingFolder = (name: (typeof PASSING_FOLDERS)[number]): string =>
  `${files.cacheFolder}${name}/`;

export const clearPassingFolders = (): Promise<void> =>
  attemptAll(PASSING_FOLDERS.map((name) => () => files.remove(passingFolder(name))));
