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

/** The session of a checked code, from one try to the next. */
export interface Recovery extends SessionTokens {
  /** Sent without an answer, so that it may be the account's password already. */
  sentPassword?: string;
}

const ended = ({ message, status, code }: AuthStepError) => new RecoveryEndedError(message, status, code);

const isRefusal = (error: unknown): error is AuthStepError =>
  error instanceof AuthStepError && error.status !== null && error.status < 500;

export const sendPasswordResetCode = requestPasswordReset;

/** Opens a session that can set a new password. The phone stays as it is until that has happened. */
export const checkPasswordResetCode = verifyRecoveryCode;

/**
 * Sets the password of the account whose recovery code was checked, and signs its owner in. A student may look for a
 * good password for longer than the session's token lasts: it is renewed then, within `recovery`, which the next try
 * passes again; so it also knows of a password that was set although the reply got lost. After a `RecoveryEndedError` drop
 * it. A student who has left the form by the time the password is set (`stillWanted`) stays signed out: another one may be
 * signing in.
 */
export async function finishPasswordReset(
  recovery: Recovery,
  password: string,
  stillWanted = () => true,
): Promise<void> {
  if (isExpiringSoon(recovery.accessToken)) {
    const renewed = await refreshSession(recovery.refreshToken).catch((error) => {
      throw refusesRefresh(error) ? ended(error) : error;
    });
    Object.assign(recovery, renewed);
  }
  const mayBeSet = recovery.sentPassword === password;
  try {
    await updatePassword(recovery.accessToken, password);
  } catch (error) {
    if (!isRefusal(error)) {
      recovery.sentPassword = password;
      throw error;
    }
    if (error.status === 401 || error.status === 403) throw ended(error);
    if (!(mayBeSet && error.code === 'same_password')) throw error;
  }
  // For another try, when the phone can't store the session.
  recovery.sentPassword = password;
  if (stillWanted()) await beginSession(recovery);
}
