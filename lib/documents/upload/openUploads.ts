import { ACCOUNT_KEYS, readForAccount, writeForAccount } from '@/lib/account/accountStorage';
import { objectOf } from '@/lib/backend/replyFields';
import { createQueue } from '@/lib/controls/queue';

/** What is known of the material that an upload has made, or may have made, without having brought its file there. */
export interface OpenUpload {
  resourceId: number | null;
  triedAt: number;
}

const inTurn = createQueue();

async function readOpenUploads(): Promise<Record<string, OpenUpload>> {
  const text = await readForAccount(ACCOUNT_KEYS.openUploads);
  try {
    return (objectOf(JSON.parse(text ?? '{}')) ?? {}) as Record<string, OpenUpload>;
  } catch {
    return {}; // damaged text tells of none
  }
}

/** Outlives the app. A phone that can't tell knows of none. */
export const openUploadOf = (file: string): Promise<OpenUpload | null> =>
  inTurn(async () => (await readOpenUploads())[file] ?? null).catch(() => null);

const change = (
  sameAccount: () => boolean,
  next: (present: Record<string, OpenUpload>) => Record<string, OpenUpload>,
): Promise<void> =>
  inTurn(async () => {
    const changed = next(await readOpenUploads());
    if (sameAccount()) await writeForAccount(ACCOUNT_KEYS.openUploads, JSON.stringify(changed));
  }).catch(() => {}); // no reason not to upload the file

export const noteOpenUpload = (sameAccount: () => boolean, file: string, upload: OpenUpload): Promise<void> =>
  change(sameAccount, (present) => ({ ...present, [file]: upload }));

/** Another try of the same file has a note of its own. */
export const closeUpload = (sameAccount: () => boolean, file: string, triedAt: number): Promise<void> =>
  change(sameAccount, ({ [file]: noted, ...others }) =>
    noted && noted.triedAt !== triedAt ? { ...others, [file]: noted } : others,
  );
