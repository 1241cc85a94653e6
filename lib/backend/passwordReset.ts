import {
  AuthStepError,
  refreshSession,
  requestPasswordReset,
  type SessionTokens,
  updatePassword,
  verifyRecoveryCode,
} from './authService';
import { beginSession, isExpiringSoon, refusesRefresh } from './tokens';

/** The session that a recovery code opened is over. Only another code helps: the next try checks the code again. */
export class RecoveryEndedError extends AuthStepError {
  override name = 'RecoveryEndedError';
}

const ended = ({ message, status, code }: AuthStepError) => new RecoveryEndedError(message, status, code);

export const sendPasswordResetCode = requestPasswordReset;

/** Opens a session that can set a new password. The phone stays as it is until that has happened. */
export const checkPasswordResetCode = verifyRecoveryCode;

/**
 * Sets the password of the account whose recovery code was checked, and signs its owner in. A student may look for a
 * good password for longer than the session's token lasts: it is renewed then, within `recovery`, which the next try
 * passes again. After a `RecoveryEndedError` drop it. A student who has left the form by the time the password is set
 * (`stillWanted`) stays signed out: another one may be signing in.
 */
export async function finishPasswordReset(
  recovery: SessionTokens,
  password: string,
  stillWanted = () => true,
): Promise<void> {
  if (isExpiringSoon(recovery.accessToken)) {
    const renewed = await refreshSession(recovery.refreshToken).catch((error) => {
      throw refusesRefresh(error) ? ended(error) : error;
    });
    Object.assign(recovery, renewed);
  }
  try {
    await updatePassword(recovery.accessToken, password);
  } catch (error) {
    const refused = error instanceof AuthStepError && (error.status === 401 || error.status === 403);
    throw refused ? ended(error) : error;
  }
  if (stillWanted()) await beginSession(recovery);
}
