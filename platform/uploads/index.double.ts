import type { PutFile } from './types';

export type { PutFile, UploadProgress } from './types';

export const uploads: {
  status: number | null;
  put: { address: string; file: string; contentType: string }[];
} = {
  status: 200,
  put: [],
};

export const putFile: PutFile = async (address, file, contentType, onProgress) => {
  uploads.put.push({ address, file, contentType });
  onProgress?.({ sent: 1, expected: 1 });
  return uploads.status;
};
