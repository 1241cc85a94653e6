import { noteAccount, onAccountChange } from '@/lib/account/activeAccount';
import {
  type DocumentUploadCallbacks,
  type DocumentUploadResult,
  type PickedDocument,
  runDocumentUpload,
} from './documentUpload';
import { documentUploadPorts } from './documentUploadPorts';
import { settleEarlierUpload } from './earlierUpload';

/** What is known of the material that an upload may have made before it broke off. */
interface BrokenOff {
  resourceId: number | null;
  triedAt: number;
}

/** By topic and file. */
const brokenOff = new Map<string, BrokenOff>();
onAccountChange(() => brokenOff.clear());
/** The materials of uploads that are under way. */
const sending = new Set<number>();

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
  const ports = {
    ...documentUploadPorts(topicId),
    given,
    async arrived({ name, kind }: PickedDocument) {
      file = `${topicId} ${kind} ${name}`;
      triedAt = Date.now();
      const earlier = brokenOff.get(file);
      if (!earlier) return null;
      const isReplaced = earlier.resourceId === replaces;
      const resourceId = isReplaced
        ? null
        : await settleEarlierUpload(topicId, { name, kind, ...earlier }, sending);
      brokenOff.delete(file);
      return resourceId;
    },
  };
  const result = await runDocumentUpload(ports, {
    ...callbacks,
    onMinted(resourceId) {
      made = resourceId;
      sending.add(resourceId);
      callbacks.onMinted?.(resourceId);
    },
  });
  if (made !== null) sending.delete(made);
  const isOpen = result.stage === 'unconfirmed' || (result.stage === 'unminted' && result.offline);
  // An earlier one that couldn't be looked into is still what counts.
  if (isOpen && sameAccount() && !brokenOff.has(file)) brokenOff.set(file, { resourceId: made, triedAt });
  return result;
}
