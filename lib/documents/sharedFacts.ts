import { files } from '@/platform/files';
import { m4aSeconds } from './m4aLength';
import { countPdfPages } from './pdfPages';
import { sharedFileUri } from './shareInbox';

/** A PDF has to be read whole for its pages to be counted. */
const COUNTED_PDF_BYTES = 60 * 1024 * 1024;

/** How long a sound file plays; null when it doesn't tell. */
export async function sharedAudioSeconds(uri: string): Promise<number | null> {
  try {
    const file = await files.open(uri);
    try {
      const read = (offset: number, length: number) =>
        file.read(offset, Math.max(0, Math.min(length, file.size - offset)));
      return m4aSeconds({ size: file.size, read });
    } finally {
      file.close();
    }
  } catch {
    return null;
  }
}

export async function sharedPdfPages(shareId: string, file: string): Promise<number | null> {
  const uri = sharedFileUri(shareId, file);
  try {
    if (!uri || (await files.facts(uri)).size > COUNTED_PDF_BYTES) return null;
    return countPdfPages(await files.readBytes(uri));
  } catch {
    return null;
  }
}
