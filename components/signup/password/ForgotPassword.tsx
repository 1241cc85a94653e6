import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useBackButton } from '@/components/layout/useBackButton';
import { useKeepInView } from '@/components/layout/useKeepInView';
import { t } from '@/i18n';
import { AccountForm } from '../form/AccountForm';
import { EmailField } from '../form/EmailField';
import { FormBubble } from '../form/FormBubble';
import { AuthButton } from '../look/AuthButton';
import { AuthCard } from '../look/AuthCard';
import { usePhoneLook } from '../usePhoneLook';
import { useWayBack } from '../useWayBack';
import { NewPasswordForm } from './NewPasswordForm';
import { useNewPassword } from './useNewPassword';
import { useResetMail } from './useResetMail';

/** Gives a student who has forgotten the password a new one: by a code that is mailed to them. */
export function ForgotPassword() {
  usePhoneLook();
  const keepInView = useKeepInView();
  const leave = useWayBack();
  const { email: given } = useLocalSearchParams<{ email?: string | string[] }>();
  const [email, setEmail] = useState(typeof given === 'string' ? given : '');
  const [step, setStep] = useState<'email' | 'code'>('email');
  const address = email.trim();
  const mail = useResetMail(address, () => setStep('code'));
  const newPassword = useNewPassword(address);

  function backToEmail() {
    setStep('email');
    newPassword.forgetError();
  }
  useBackButton(step === 'code', backToEmail);

  if (step === 'code') {
    return (
      <AccountForm title={t('reset.check_title')} keepInView={keepInView} onBack={backToEmail}>
        <NewPasswordForm keepInView={keepInView} mail={mail} newPassword={newPassword} />
      </AccountForm>
    );
  }
  return (
    <AccountForm title={t('reset.title')} lead={t('reset.intro')} keepInView={keepInView} onBack={leave}>
      <AuthCard>
        <View ref={keepInView.attachField('email')}>
          <EmailField
            value={email}
            onChangeText={(typed) => {
              setEmail(typed);
              newPassword.forgetCheckedCode();
            }}
            editable={!mail.sending}
            onFocus={keepInView.focusOn('email')}
            returnKey="send"
            onSubmitEditing={mail.send}
          />
        </View>
        {mail.notice?.failed && <FormBubble {...mail.notice} />}
        <View ref={keepInView.attachButton}>
          <AuthButton
            label={t('reset.send')}
            variant="primary"
            disabled={address === '' || mail.sending}
            busy={mail.sending}
            onPress={mail.send}
          />
        </View>
      </AuthCard>
    </AccountForm>
  );
}
