import { endSession } from '@/lib/backend/tokens';
import { clearChatDrafts } from '@/lib/chat/drafts/drafts';
import { clearLastChat } from '@/lib/chat/entry/lastChat';
import { attemptAll } from '@/lib/controls/attemptAll';
import { resetHub } from '@/lib/library/hub';
import { clearSidebar } from '@/lib/library/sidebar';
import { clearActiveAccount } from './activeAccount';

/**
 * Signs the student out on this phone. A step that fails keeps no other from being taken: half a sign-out would look
 * like a whole one while the session is still there.
 */
export const signOut = (): Promise<void> =>
  attemptAll([
    endSession,
    // Both are stored for the account, so it has to be active still. What stays of them is seen by its owner alone.
    () => clearLastChat().catch(() => {}),
    () => clearChatDrafts().catch(() => {}),
    clearActiveAccount,
    clearSidebar,
    resetHub,
  ]);
