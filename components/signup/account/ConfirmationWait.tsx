import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n';
import { signIn } from '@/lib/backend/tokens';
import { CONFIRMATION_WAIT_NOTE } from '@/lib/signup/accountWords';
import { attemptSignIn, clearSignIn } from '@/lib/signup/heldSignIn';
import { appState } from '@/platform/appState';
import { createAuthStyles } from '../authStyles';
import { FormBubble } from '../form/FormBubble';
import { AuthButton } from '../look/AuthButton';
import { AuthCard } from '../look/AuthCard';
import { useStillOpen } from '../useStillOpen';
import { ResendConfirmation, useResendConfirmation } from './ResendConfirmation';

export interface WaitingAccount {
  address: string;
  /** What became of the account and of its confirmation mail. */
  notice: string;
}

/** Tries to sign in again each time the student comes back, perhaps from their mail. */
export function ConfirmationWait({ address, notice }: WaitingAccount) {
  const router = useRouter();
  const isOpen = useStillOpen();
  const resending = useResendConfirmation();

  useEffect(
    () =>
      appState.onChange(async (state) => {
        if (state !== 'active') return;
        const attempt = await attemptSignIn((held, password) => signIn(held, password, isOpen));
        if (attempt.ran && attempt.signedIn && isOpen()) router.replace('/');
      }),
    [router, isOpen],
  );

  function goToSignIn() {
    clearSignIn();
    router.replace('/sign-in');
  }

  return (
    <AuthCard>
      <FormBubble text={notice} />
      <Text style={useStyles().note}>{CONFIRMATION_WAIT_NOTE()}</Text>
      <ResendConfirmation address={address} resending={resending} />
      <AuthButton label={t('auth.go_to_sign_in')} variant="primary" onPress={goToSignIn} />
    </AuthCard>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({ note: { fontSize: 14, lineHeight: 20, color: palette.MODAL_SUBTEXT } }),
);
