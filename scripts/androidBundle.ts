import { readFileSync } from 'node:fs';
import { join } from 'node:path';

const FOLDER = 'dist/android';

/** The script of the Android app that was exported last. */
export function androidBundle(): string {
  const { fileMetadata } = JSON.parse(readFileSync(join(FOLDER, 'metadata.json'), 'utf8'));
  return join(FOLDER, fileMetadata.android.bundle);
}
