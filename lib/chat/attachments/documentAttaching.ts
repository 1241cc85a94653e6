import { noteAccount } from '@/lib/account/activeAccount';
import { attachChatDocument } from '@/lib/backend/attachments';
import { SignedOutError } from '@/lib/backend/errors';
import type { DocumentKind } from '@/lib/backend/materials';
import { showAlert } from '@/lib/controls/dialogs';
import { attachmentCacheName } from '@/lib/documents/cacheNames';
import { type ComposerAttachment, documentItem } from '@/lib/documents/composerAttachment';
import { keepLocalCopy } from '@/lib/documents/documentFiles';
import { kindOfNamed, opensInApp } from '@/lib/documents/documentKinds';
import { attachFailureOf } from '@/lib/documents/photos/attachFailures';
import {
  chatUploadReport,
  type DocumentUploadPorts,
  type PickedDocument,
  runDocumentUpload,
  uploadAlertButtons,
} from '@/lib/documents/upload/documentUpload';
import { documentUploadPorts } from '@/lib/documents/upload/documentUploadPorts';
import { settleEarlierUpload } from '@/lib/documents/upload/earlierUpload';
import { uploadCrumb } from '@/lib/documents/upload/uploadCrumbs';
import { uploadPercent } from '@/lib/documents/upload/uploadRules';
import { CHAT_NO_TOPIC } from '@/lib/documents/uploadWords';
import type { DraftSlot } from '../drafts/draftSlot';
import { chatDrafts } from '../drafts/drafts';
import { type AttachingChat, letGo, roomOrNotice, slotIn, wasOffline } from './attachingChat';

import { addToDraft, type HeldAttachment, heldAttachment, removeFromDraft } from './heldAttachment';

/** A file that needn't be picked: from another app, or from a connected service. */
export interface HandedDocument {
  uri: string;
  name: string;
  kind: DocumentKind;
  sizeBytes: number | null;
}

export interface DocumentAttaching {
  /** Makes a file a material of the chat's topic, and lets the next message carry it. */
  add(handed?: HandedDocument): Promise<void>;
  /** Uploads a document that stands in a draft already, unless an earlier try has brought it to the topic after all. */
  uploadAgain(held: HeldAttachment): Promise<void>;
  /** Lets the next message carry a material of the topic, which is the chat's when left out. */
  attachDocument(held: HeldAttachment, resourceId: number, topicId?: number | null): Promise<void>;
}

/** The document of a draft as a picked file. After a restart only its name tells its kind. */
function pickedAgain({ uri, document }: ComposerAttachment): PickedDocument {
  const { name = '' } = document ?? {};
  const kind = (document && kindOfNamed(document)) ?? 'pdf';
  return { uri, name, kind, sizeBytes: null, mime: null };
}

function noteFailure({ slot, key, change }: HeldAttachment, error: unknown): void {
  slot.setLive(key, false);
  const failure = attachFailureOf(error);
  change(wasOffline(error) ? { waiting: true, failure } : { state: 'failed', failure });
}

export function createDocumentAttaching(chat: AttachingChat, seeUsage: () => void): DocumentAttaching {
  const attachDocument: DocumentAttaching['attachDocument'] = async (
    held,
    resourceId,
    topicId = chat.home.topicId.get(),
  ) => {
    const { slot, key } = held;
    if (!held.get()) return;
    if (topicId === null) {
      held.change({ state: 'failed' });
      return;
    }
    const sameAccount = noteAccount();
    slot.setLive(key, true);
    held.change({ state: 'uploading', attachmentId: null, waiting: undefined, failure: undefined });
    held.changeDocument({ resourceId });
    try {
      const { id } = await attachChatDocument(topicId, resourceId);
      slot.setLive(key, false);
      const item = held.get();
      if (item) {
        held.change({ state: 'ready', attachmentId: id });
        if (item.document && opensInApp(kindOfNamed(item.document)))
          void keepLocalCopy(item.uri, attachmentCacheName(id));
      } else if (sameAccount()) letGo(id);
    } catch (error) {
      noteFailure(held, error);
    }
  };

  /** One upload. `again` is the attachment of an earlier one, which stands in the composer already. */
  async function run(changes: Partial<DocumentUploadPorts>, again?: HeldAttachment): Promise<void> {
    const key = again?.key ?? chatDrafts.nextKey('doc');
    const sameAccount = noteAccount();
    const visit = chat.thread.visit();
    let held = again ?? null;
    let accepted: ComposerAttachment | null = null;
    let topicId: number | null = null;

    /** Shows the file in the composer. Not before it has passed its checks. */
    function hold(slot: DraftSlot): HeldAttachment {
      slot.setLive(key, true);
      if (accepted) addToDraft(slot, [accepted]);
      return heldAttachment(slot, key);
    }
    async function placeForFile(): Promise<number> {
      if (!sameAccount()) throw new SignedOutError();
      const place = await chat.home.prepare('files', visit);
      if (!sameAccount()) throw new SignedOutError();
      if (!place) throw new Error(CHAT_NO_TOPIC());
      topicId = place.topicId;
      held ??= hold(slotIn(chat, visit));
      held.changeDocument({ triedAt: Date.now() });
      // On the phone before the backend is asked: the app may end before the reply.
      await chatDrafts.settled();
      return topicId;
    }

    const ports = documentUploadPorts(placeForFile);
    const put: DocumentUploadPorts['put'] = async (...upload) => {
      // The material's id is on the phone before its file is sent: another try has to know what may have arrived.
      await chatDrafts.settled();
      await ports.put(...upload);
    };
    let shownPercent: number | null = null;
    const result = await runDocumentUpload(
      { ...ports, put, ...changes },
      {
        onPicked(picked) {
          accepted = documentItem(key, picked);
        },
        onMinted: (resourceId) => held?.changeDocument({ resourceId }),
        onProgress(sent, total) {
          const percent = uploadPercent(sent, total);
          if (percent === shownPercent) return;
          shownPercent = percent;
          held?.changeDocument({ sent, total });
        },
      },
    );
    if (!sameAccount()) return;
    if (result.stage !== 'cancelled' && result.stage !== 'busy') void chat.usage.read();

    if (result.stage === 'uploaded') {
      held?.slot.setLive(key, false);
      if (held?.get()) await attachDocument(held, result.resourceId, topicId);
      return;
    }
    if ('offline' in result && result.offline) {
      uploadCrumb('waiting', 'kind=file');
      held ??= hold(slotIn(chat, visit));
      held.change({ waiting: true });
      held.changeDocument({ sent: undefined, total: undefined });
      held.slot.setLive(key, false);
      return;
    }
    held?.slot.setLive(key, false);
    if (held) removeFromDraft(held.slot, key);
    const report = chatUploadReport(result);
    if (report) showAlert(report.title, report.message, uploadAlertButtons(report, seeUsage));
  }

  return {
    attachDocument,
    async add(handed) {
      if (roomOrNotice(chat) === 0) return;
      await run(handed ? { given: { ...handed, mime: null } } : {});
    },
    async uploadAgain(held) {
      const { slot, key } = held;
      const item = held.get();
      if (!item?.document) return;
      const { resourceId, triedAt } = item.document;
      const topicId = chat.home.topicId.get();
      const wasTried = resourceId !== null || triedAt !== undefined;
      slot.setLive(key, true);
      held.change({ state: 'uploading', waiting: undefined, failure: undefined });
      if (wasTried && topicId !== null) {
        const others = slot.images().filter((other) => other.key !== key);
        const claimed = new Set(others.map(({ document }) => document?.resourceId ?? null));
        try {
          const arrived = await settleEarlierUpload(topicId, item.document, claimed);
          if (!held.get()) return;
          if (arrived !== null) return await attachDocument(held, arrived, topicId);
          held.changeDocument({ resourceId: null });
        } catch (error) {
          return noteFailure(held, error);
        }
      }
      // Before the first try the student has said that the file is worth its part of the week.
      await run({ given: pickedAgain(item), ...(wasTried && { askShare: undefined }) }, held);
    },
  };
}
