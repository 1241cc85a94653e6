import { parseBackendDate } from '@/i18n/dates';
import { noteAccount } from '@/lib/account/activeAccount';
import { ApiError, isUnreachable, SignedOutError } from '@/lib/backend/errors';
import { confirmDocumentUpload, deleteResource, listResources, type Resource } from '@/lib/backend/materials';
import type { ComposerAttachment } from '@/lib/documents/composerAttachment';
import { kindOfNamed } from '@/lib/documents/documentKinds';
import { fileIsOpenable, titleFromFilename } from './uploadRules';

type AttachedDocument = NonNullable<ComposerAttachment['document']>;

/** The phone's clock may be ahead of the backend's by so much. */
const CLOCK_WINDOW_MS = 60_000;

/** The material that an earlier try has made, also when its reply got lost. */
function madeEarlier(
  { resourceId, triedAt, ...document }: AttachedDocument,
  rows: readonly Resource[],
  claimed: ReadonlySet<number | null>,
): Resource | null {
  if (resourceId !== null) return rows.find(({ id }) => id === resourceId) ?? null;
  if (triedAt === undefined) return null;
  const kind = kindOfNamed(document);
  const isIt = (row: Resource) =>
    row.file?.status === 'uploading' &&
    row.title === titleFromFilename(document.name) &&
    (kind === undefined || row.kind === kind) &&
    !claimed.has(row.id) &&
    parseBackendDate(row.created_at).getTime() >= triedAt - CLOCK_WINDOW_MS;
  return rows.find(isIt) ?? null;
}

/**
 * What has become of an upload that broke off: the id of the material, if its file has arrived after all. Otherwise
 * nothing is left of it, so that another try doesn't make the document stand in the topic twice. Fails while the backend
 * can't be asked. `claimed` are the materials of other uploads.
 */
export async function settleEarlierUpload(
  topicId: number,
  document: AttachedDocument,
  claimed: ReadonlySet<number | null>,
): Promise<number | null> {
  const sameAccount = noteAccount();
  const made = madeEarlier(document, await listResources(topicId), claimed);
  if (!sameAccount()) throw new SignedOutError();
  if (!made) return null;
  let { file } = made;
  if (file?.status === 'uploading' && made.id === document.resourceId) {
    // The bytes may be there without anybody having said so.
    await confirmDocumentUpload(topicId, made.id).catch((error) => {
      if (isUnreachable(error)) throw error;
    });
    file = (await listResources(topicId)).find(({ id }) => id === made.id)?.file ?? null;
  }
  if (!sameAccount()) throw new SignedOutError();
  if (fileIsOpenable(file)) return made.id;
  await deleteResource(topicId, made.id).catch((error) => {
    if (!(error instanceof ApiError && error.status === 404)) throw error;
  });
  return null;
}
