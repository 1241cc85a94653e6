import { File } from 'expo-file-system';
import type { PutFile } from './types';

export type { PutFile, UploadProgress } from './types';

export const putFile: PutFile = async (address, file, contentType, onProgress) => {
  const task = new File(file).createUploadTask(address, {
    httpMethod: 'PUT',
    headers: { 'content-type': contentType },
    sessionType: 'background',
    onProgress:
      onProgress && (({ bytesSent, totalBytes }) => onProgress({ sent: bytesSent, expected: totalBytes })),
  });
  const result = await task.uploadAsync();
  return result?.status ?? null;
};
