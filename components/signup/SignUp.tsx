import { useEffect, useState } from 'react';
import { t } from '@/i18n';
import { clearSignIn } from '@/lib/signup/heldSignIn';
import { AccountForm } from './AccountForm';
import { ConfirmationWait, type WaitingAccount } from './ConfirmationWait';
import { SignUpForm } from './SignUpForm';
import { useKeepInView } from './useKeepInView';
import { usePhoneLook } from './usePhoneLook';
import { useWayBack } from './useWayBack';

/** Creates an account, and waits here until its address is confirmed. */
export function SignUp() {
  usePhoneLook();
  const keepInView = useKeepInView();
  const [waiting, setWaiting] = useState<WaitingAccount | null>(null);
  // Whichever way the screen is left, nobody waits with the password any more.
  useEffect(() => clearSignIn, []);
  return (
    <AccountForm title={t('auth.create_title')} keepInView={keepInView} onBack={useWayBack()}>
      {waiting ? (
        <ConfirmationWait {...waiting} />
      ) : (
        <SignUpForm keepInView={keepInView} onUnconfirmed={setWaiting} />
      )}
    </AccountForm>
  );
}
