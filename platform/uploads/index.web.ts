import { files } from '../files';
import type { PutFile } from './types';

export type { PutFile, UploadProgress } from './types';

/** XMLHttpRequest, because fetch doesn't report how much has been sent. The transfer ends with the page. */
export const putFile: PutFile = async (address, file, contentType, onProgress) => {
  const bytes = new Blob([(await files.readBytes(file)) as Uint8Array<ArrayBuffer>]);
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    request.open('PUT', address);
    request.setRequestHeader('content-type', contentType);
    request.upload.onprogress = (event) => onProgress?.({ sent: event.loaded, expected: event.total });
    request.onload = () => resolve(request.status);
    request.onerror = () => resolve(null);
    request.send(bytes);
  });
};
