import { t } from '@/i18n';
import { type DeletionResult, deleteAccount } from '@/lib/account/deleteAccount';
import { signOut } from '@/lib/account/signOut';
import { ApiError, userMessage } from '@/lib/backend/errors';
import { getAuthState } from '@/lib/backend/tokens';
import { clearDriveFolder } from '@/lib/connectors/driveFolder';
import { attemptAll } from '@/lib/controls/attemptAll';
import { showAlert } from '@/lib/controls/dialogs';
import { createStore } from '@/lib/controls/store';
import { clearDocumentCache } from '@/lib/documents/documentFiles';
import { clearPassingFolders } from '@/lib/documents/passingFolders';
import { clearShareInbox } from '@/lib/documents/share/shareInbox';
import { clearShareFolder } from '@/lib/recording/share/shareFolder';
import { forgetGoogleOnSignOut, revokeGoogleOnDeletion } from '@/lib/signup/socialSignIn';
import {
  type Announcement,
  DELETE_CANCEL,
  DELETE_CONFIRM_ACTION,
  DELETE_CONFIRM_BODY,
  DELETE_CONFIRM_TITLE,
  DELETE_FINAL_ACTION,
  DELETE_FINAL_BODY,
  DELETE_FINAL_CANCEL,
  DELETE_FINAL_TITLE,
  describeDeletionFailure,
  describeDeletionOutcome,
} from './deletionWords';

/** The files that other areas keep on this phone for the student who leaves. Each area adds what removes its own. */
const KEPT_FILES: readonly (() => Promise<void>)[] = [
  clearDocumentCache,
  clearDriveFolder,
  clearPassingFolders,
  clearShareInbox,
  clearShareFolder,
];

/** What can't be removed now keeps nobody from leaving. */
const removeKeptFiles = (): Promise<void> => attemptAll(KEPT_FILES).catch(() => {});

/** Signs out and shows the welcome screen. While the session is still on the phone, the student is told and stays. */
export async function leaveBySigningOut(showWelcome: () => void): Promise<void> {
  // Whatever else failed has no consequence for the next student, who has a store of their own.
  await signOut().catch(() => {});
  await forgetGoogleOnSignOut();
  await removeKeptFiles();
  const state = await getAuthState().catch(() => 'unknown');
  if (state === 'none') showWelcome();
  else showAlert(t('settings.log_out'), t('reset.failed'));
}

/** Whether an account is being deleted now. Outlives the settings screen, which may be left meanwhile. */
export const deletionRuns = createStore(false);

/** Asks twice: deleting an account can't be undone. */
export function askForDeletion(showWelcome: () => void): void {
  const askAgain = () =>
    showAlert(DELETE_FINAL_TITLE(), DELETE_FINAL_BODY(), [
      { text: DELETE_FINAL_CANCEL(), style: 'cancel' },
      {
        text: DELETE_FINAL_ACTION(),
        style: 'destructive',
        onPress: () => void leaveByDeletion(showWelcome),
      },
    ]);
  showAlert(DELETE_CONFIRM_TITLE(), DELETE_CONFIRM_BODY(), [
    { text: DELETE_CANCEL(), style: 'cancel' },
    { text: DELETE_CONFIRM_ACTION(), style: 'destructive', onPress: askAgain },
  ]);
}

async function leaveByDeletion(showWelcome: () => void): Promise<void> {
  if (deletionRuns.get()) return;
  deletionRuns.set(true);
  const { title, message } = await deleteAndLeave(showWelcome);
  deletionRuns.set(false);
  showAlert(title, message);
}

async function deleteAndLeave(showWelcome: () => void): Promise<Announcement> {
  let result: DeletionResult;
  try {
    result = await deleteAccount();
  } catch (error) {
    return describeDeletionFailure(error instanceof ApiError ? error.status : null, userMessage(error));
  }
  await removeKeptFiles();
  await revokeGoogleOnDeletion();
  showWelcome();
  return describeDeletionOutcome(result);
}
