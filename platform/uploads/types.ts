export interface UploadProgress {
  sent: number;
  expected: number;
}

/** PUTs a local file's bytes to a signed address. Resolves with the HTTP status, or null when no reply came. */
export type PutFile = (
  address: string,
  file: string,
  contentType: string,
  onProgress?: (progress: UploadProgress) => void,
) => Promise<number | null>;
