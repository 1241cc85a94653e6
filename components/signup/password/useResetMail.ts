import { useEffect, useState } from 'react';
import { sendPasswordResetCode } from '@/lib/backend/passwordReset';
import { type AuthFailure, asAuthFailure, sendOutcome } from '@/lib/signup/resetCode';
import { failureLogCode, logReset } from '@/lib/signup/resetCrumbs';

/** Has a code for a new password mailed, and counts down until it may be sent again. */
export function useResetMail(address: string, onCodeStep: () => void) {
  const [sending, setSending] = useState(false);
  const [notice, setNotice] = useState<{ text: string; failed: boolean } | null>(null);
  /** Seconds. */
  const [wait, setWait] = useState(0);

  useEffect(() => {
    if (wait <= 0) return;
    const timer = setTimeout(() => setWait(wait - 1), 1000);
    return () => clearTimeout(timer);
  }, [wait]);

  async function send() {
    if (address === '' || sending) return;
    setSending(true);
    logReset('send', 'requested');
    let failure: AuthFailure | null = null;
    try {
      await sendPasswordResetCode(address);
      logReset('send', 'ok');
    } catch (error) {
      failure = asAuthFailure(error);
      logReset('send', 'err', failureLogCode(failure));
    }
    const { message, toCodeStep, wait: seconds } = sendOutcome(failure);
    setNotice({ text: message, failed: !toCodeStep });
    if (toCodeStep) {
      onCodeStep();
      setWait(seconds);
    }
    setSending(false);
  }

  return { sending, notice, wait, send };
}

export type ResetMail = ReturnType<typeof useResetMail>;
