import { noteAccount } from '@/lib/account/activeAccount';
import { canSend } from '@/lib/chat/composer/sendGate';
import { showAlert } from '@/lib/controls/dialogs';
import { type ComposerAttachment, documentItem } from '@/lib/documents/composerAttachment';
import { nameWithKind } from '@/lib/documents/documentKinds';
import {
  autoSendReady,
  expectedAttachments,
  type ShareHandoffPayload,
  shareHandoff,
} from '@/lib/documents/share/shareHandoff';
import { pickCutLine } from '@/lib/usage/uploadAllowance';
import type { DraftSlot } from '../drafts/draftSlot';
import { chatDrafts } from '../drafts/drafts';
import type { OpenChat } from '../openChat';
import { allowanceOf, roomOrNotice } from './attachingChat';
import { addToDraft, photoItem } from './heldAttachment';

/** The usage tells how many files fit. When it doesn't come, the backend decides. */
const USAGE_WAIT_MS = 4000;
/** Until the share sheet has gone and the field can take the focus. */
const FOCUS_AFTER_SHARE_MS = 350;

const joined = (typed: string, shared: string): string =>
  typed.trim() === '' ? shared : `${typed.trimEnd()}\n\n${shared}`;

const itemsOf = ({ photos, documents }: ShareHandoffPayload): ComposerAttachment[] => [
  ...photos.map((photo) => photoItem(chatDrafts.nextKey('img'), photo)),
  ...documents.map(({ uri, name, kind }) =>
    // After a restart only the name tells the kind.
    documentItem(chatDrafts.nextKey('doc'), { uri, name: nameWithKind(name, kind), kind }),
  ),
];

function putInto(slot: DraftSlot, text: string, items: readonly ComposerAttachment[]): void {
  if (text) slot.setText(joined(slot.text(), text));
  if (items.length > 0) addToDraft(slot, items);
}

/** A message that sends itself as soon as its files are uploaded, unless the student takes it in hand before. */
interface Armed {
  text: string;
  keys: readonly string[];
}

/**
 * Puts what another app has shared into the chat's draft, as if the student had typed and picked it there, and sends it
 * when they wrote a message to it. Returns the function that ends the care for it: what was not taken by then is left in
 * the draft.
 */
export function takeSharedInto(chat: OpenChat, token: string): () => void {
  const { composer, history, usage, busy, readOnly, thread } = chat;
  const sameAccount = noteAccount();
  const visit = thread.visit();
  let taken = false;
  let armed: Armed | null = null;
  /** Whether the draft with the share is on the phone. */
  let stored: 'no' | 'asked' | 'yes' = 'no';
  let usageIsDue = false;
  let focus: ReturnType<typeof setTimeout> | undefined;

  /** Whoever gave the share keeps it until then. A full phone is asked again at the draft's next change. */
  async function noteStored(): Promise<void> {
    if (stored !== 'no') return;
    stored = 'asked';
    stored = (await chatDrafts.settled()) ? 'yes' : 'no';
    if (stored === 'yes' && sameAccount()) shareHandoff.stored(token);
  }

  /** As many files as the chat has room for. The student hears of the others. */
  function fitting(items: readonly ComposerAttachment[]): readonly ComposerAttachment[] {
    if (items.length === 0) return items;
    const kept = items.slice(0, roomOrNotice(chat));
    const cutLine = kept.length > 0 ? pickCutLine(allowanceOf(chat), kept.length, items.length) : null;
    if (cutLine) showAlert(cutLine);
    return kept;
  }

  function put(payload: ShareHandoffPayload): void {
    // A chat that has no thread yet would lose its draft with the app.
    if (thread.id.get() === null) composer.slot().storeAt(chat.homeKey());
    const items = fitting(itemsOf(payload));
    putInto(composer.slot(), payload.text, items);
    const isWhole = items.length === expectedAttachments(payload);
    if (payload.send && isWhole) armed = { text: composer.text.get(), keys: items.map(({ key }) => key) };
    if (!payload.send) focus = setTimeout(() => chat.input.current?.focus(), FOCUS_AFTER_SHARE_MS);
  }

  const isUntouched = ({ text, keys }: Armed, items: readonly ComposerAttachment[]): boolean =>
    visit.isShown() &&
    composer.text.get() === text &&
    keys.every((key) => items.some((item) => item.key === key && item.state !== 'failed'));

  function look(): void {
    if (!sameAccount()) return;
    if (!taken) {
      const knowsRoom = usage.plan.get() !== null || usageIsDue;
      if (!knowsRoom || !chatDrafts.hydrated() || history.loading.get()) return;
      taken = true;
      const payload = shareHandoff.take(token);
      if (payload) put(payload);
    }
    void noteStored();
    if (!armed) return;
    const items = composer.attachments.get();
    if (!isUntouched(armed, items)) {
      armed = null;
      return;
    }
    const sendable = !readOnly.get() && canSend(composer.text.get(), items, busy.get());
    if (!autoSendReady(armed.keys.length, items, sendable)) return;
    armed = null;
    void chat.send();
  }

  /** The student went back before the chat knew enough to take the share. */
  async function leaveInDraft(): Promise<void> {
    const payload = shareHandoff.take(token);
    if (!payload) return;
    await visit.entered();
    // A stored draft must not be taken for a blank one.
    await chatDrafts.hydrate().catch(() => {});
    if (sameAccount()) putInto(chatDrafts.slot(visit.id() ?? chat.homeKey()), payload.text, itemsOf(payload));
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
    void leaveInDraft().then(noteStored);
  };
}
