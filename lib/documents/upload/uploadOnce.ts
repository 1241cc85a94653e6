import { noteAccount } from '@/lib/account/activeAccount';
import {
  type DocumentUploadCallbacks,
  type DocumentUploadResult,
  type PickedDocument,
  runDocumentUpload,
} from './documentUpload';
import { documentUploadPorts } from './documentUploadPorts';
import { settleEarlierUpload } from './earlierUpload';
import { closeUpload, noteOpenUpload, openUploadOf } from './openUploads';

/** The materials of uploads that are under way. */
const sending = new Set<number | null>();

interface Upload extends DocumentUploadCallbacks {
  given?: PickedDocument;
  /** A material that the caller removes once the file has arrived. */
  replaces?: number;
}

/**
 * Uploads a file into a topic: the given one, or one that the student picks. If an earlier upload of it broke off, it
 * stands there once all the same. Chats see to that themselves, because their drafts outlive the app.
 */
export async function uploadOnce(
  topicId: number,
  { given, replaces, ...callbacks }: Upload,
): Promise<DocumentUploadResult> {
  const sameAccount = noteAccount();
  let file = '';
  let triedAt = 0;
  let made: number | null = null;
  let noted: Promise<void> | null = null;
  const note = () => {
    noted = noteOpenUpload(sameAccount, file, { resourceId: made, triedAt });
    return noted;
  };
  const ports = documentUploadPorts(topicId);

  /** Before the backend is asked for a material, the phone knows of the try: the app may end before the reply. */
  async function arrived({ name, kind }: PickedDocument): Promise<number | null> {
    file = `${topicId} ${kind} ${name}`;
    triedAt = Date.now();
    const earlier = await openUploadOf(file);
    const isLeftOver = earlier && earlier.resourceId !== replaces && !sending.has(earlier.resourceId);
    const resourceId = isLeftOver
      ? await settleEarlierUpload(topicId, { name, kind, ...earlier }, sending)
      : null;
    await note();
    return resourceId;
  }

  const result = await runDocumentUpload(
    {
      ...ports,
      given,
      arrived,
      async put(...upload) {
        await noted;
        await ports.put(...upload);
      },
    },
    {
      ...callbacks,
      onMinted(resourceId) {
        made = resourceId;
        sending.add(resourceId);
        void note();
        callbacks.onMinted?.(resourceId);
      },
    },
  );
  sending.delete(made);
  const isOpen = result.stage === 'unconfirmed' || (result.stage === 'unminted' && result.offline);
  if (!isOpen && file) await closeUpload(sameAccount, file, triedAt);
  return result;
}
