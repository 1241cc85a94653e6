import { canSend } from '@/lib/documents/photos/uploadGates';
import {
  autoSendReady,
  expectedAttachments,
  type ShareHandoffPayload,
  shareHandoff,
} from '@/lib/documents/share/shareHandoff';
import { chatDrafts } from '../drafts/drafts';
import type { OpenChat } from '../openChat';
import type { AttachmentsAtHand } from './attachmentsAtHand';

/** The usage tells how many files fit. When it doesn't come, the backend decides. */
const USAGE_WAIT_MS = 4000;
/** Until the share sheet has gone and the field can take the focus. */
const FOCUS_AFTER_SHARE_MS = 350;

const joined = (typed: string, shared: string): string =>
  typed.trim() === '' ? shared : `${typed.trimEnd()}\n\n${shared}`;

/**
 * Puts what another app has shared into the composer, as if the student had typed and picked it there, and sends it when
 * they wrote a message to it. Returns the function that ends the care for it.
 */
export function takeSharedInto(chat: OpenChat, attachments: AttachmentsAtHand, token: string): () => void {
  const { composer, history, usage, busy, readOnly, thread } = chat;
  let taken = false;
  /** How many attachments the message waits for that sends itself; null without one. */
  let expected: number | null = null;
  let usageIsDue = false;
  let focus: ReturnType<typeof setTimeout> | undefined;

  function put({ photos, documents, text, send }: ShareHandoffPayload): void {
    if (text) composer.setText(joined(composer.text.get(), text));
    if (!send) focus = setTimeout(() => chat.input.current?.focus(), FOCUS_AFTER_SHARE_MS);
    if (photos.length + documents.length === 0) return;
    void attachments.use(({ addPhotos, addDocument }) => {
      if (photos.length > 0) void addPhotos('library', photos);
      for (const document of documents) void addDocument(document);
    });
  }

  function look(): void {
    if (!taken) {
      const knowsRoom = usage.plan.get() !== null || usageIsDue;
      if (!knowsRoom || !chatDrafts.hydrated() || history.loading.get()) return;
      taken = true;
      const payload = shareHandoff.take(token);
      if (!payload) return;
      expected = payload.send ? expectedAttachments(payload) : null;
      put(payload);
    }
    const items = composer.attachments.get();
    const sendable = !readOnly.get() && canSend(composer.text.get(), items, busy.get());
    if (!autoSendReady(expected, items, sendable)) return;
    expected = null;
    void chat.send();
  }

  const usageWait = setTimeout(() => {
    usageIsDue = true;
    look();
  }, USAGE_WAIT_MS);
  const watched = [usage.plan, history.loading, composer.attachments, thread.id, busy, readOnly];
  const stops = watched.map(({ subscribe }) => subscribe(look));
  look();
  return () => {
    clearTimeout(usageWait);
    clearTimeout(focus);
    for (const stop of stops) stop();
  };
}
