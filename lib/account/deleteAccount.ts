import { t } from '@/i18n';
import { ApiError } from '@/lib/backend/errors';
import { reach, textOf } from '@/lib/backend/reach';
import { fieldsOf, refusalMessage } from '@/lib/backend/replyBody';
import { API_URL } from '@/lib/backend/requests';
import { getToken } from '@/lib/backend/tokens';
import { forgetChatTips } from '@/lib/chat/greeting/chatTips';
import { attemptAll } from '@/lib/controls/attemptAll';
import { forgetChatLayout } from '@/lib/panels/columnChoices';
import { deleteAllLocalRecordingFiles } from '@/lib/recording/upload/localRecordingFiles';
import { forgetAccessTab } from '@/lib/settings/accessTab';
import { forgetEasyReading } from '@/lib/settings/easyReading';
import { forgetMapPrefs } from '@/lib/settings/mapPrefs';
import { forgetPlaybackSpeeds } from '@/lib/settings/playbackSpeeds';
import { forgetReadAloud } from '@/lib/settings/readAloudChoice';
import { forgetBargeIn } from '@/lib/voice/bargeIn';
import { forgetLanguageChoice, purgeAccountStorage } from './accountStorage';
import { getActiveAccount } from './activeAccount';
import { noteDeletedAccount } from './deletedAccounts';
import { signOut } from './signOut';

/** What the backend said after it had accepted the deletion. Both are false when its reply could not be read. */
export interface DeletionResult {
  deleted: boolean;
  /** Whether the sign-in service's record of the e-mail address went as well. */
  authDeleted: boolean;
}

/** Deletes the account with everything in it, and then what this phone keeps of it. */
export async function deleteAccount(): Promise<DeletionResult> {
  const token = await getToken();
  if (token === null) {
    throw new Error('You are not signed in on this device, so there is no account to delete.');
  }
  const account = await getActiveAccount();
  // With the token as it is: somebody whose session has lapsed signs in again before deleting anything.
  const reply = await reach(`${API_URL}/me`, {
    method: 'DELETE',
    headers: { Authorization: `Bearer ${token}` },
  });
  // From here on a lost connection changes nothing: an accepted deletion has happened.
  const text = await (reply.ok ? textOf(reply).catch(() => '') : textOf(reply));
  if (!reply.ok) throw new ApiError(reply.status, refusalMessage(reply.status, text));
  const { deleted, auth_deleted, detail } = fieldsOf(text);
  if (deleted === false) {
    throw new ApiError(
      reply.status,
      typeof detail === 'string' && detail ? detail : t('common.please_try_again'),
    );
  }
  await wipePhone(account);
  return { deleted: deleted === true, authDeleted: auth_deleted === true };
}

/** Never fails: the account is gone, and what can't be removed now belongs to nobody. */
const wipePhone = (account: string | null): Promise<void> =>
  attemptAll([
    () => account !== null && noteDeletedAccount(account),
    deleteAllLocalRecordingFiles,
    signOut,
    () => account !== null && purgeAccountStorage(account),
    forgetLanguageChoice,
    forgetChatLayout,
    forgetChatTips,
    forgetBargeIn,
    forgetPlaybackSpeeds,
    forgetReadAloud,
    forgetEasyReading,
    forgetAccessTab,
    forgetMapPrefs,
  ]).catch(() => {});
