import { files } from '@/platform/files';
import type { PutFile } from '@/platform/uploads/types';

/** Takes the place of the phone's uploads: here a file really reaches the stand-in. */
export const putFile: PutFile = async (address, file, contentType) => {
  const body = new Blob([(await files.readBytes(file)) as Uint8Array<ArrayBuffer>]);
  const request = { method: 'PUT', headers: { 'content-type': contentType }, body };
  return fetch(address, request).then(
    ({ status }) => status,
    () => null,
  );
};
