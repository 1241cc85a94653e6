import { files } from '@/platform/files';

/** Holds what the student picked in Drive, a folder for each time. */
export const driveFolder = (): string => `${files.cacheFolder}drive-pick/`;

export const clearDriveFolder = (): Promise<void> => files.remove(driveFolder());
