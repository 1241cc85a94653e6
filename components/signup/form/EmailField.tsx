import { t } from '@/i18n';
import { AuthField, AuthInput } from './AuthField';

interface EmailFieldProps {
  value: string;
  onChangeText: (email: string) => void;
  editable: boolean;
  onFocus: () => void;
  /** What the keyboard's return key does: it sends the form, or only goes on to the next field. */
  returnKey: 'send' | 'next';
  onSubmitEditing: () => void;
}

export function EmailField({ returnKey, ...input }: EmailFieldProps) {
  return (
    <AuthField label={t('auth.email')}>
      <AuthInput
        {...input}
        aria-label={t('auth.email')}
        placeholder={t('auth.email_placeholder')}
        inputMode="email"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        enterKeyHint={returnKey}
        // The keyboard stays up on the way to the next field.
        submitBehavior={returnKey === 'next' ? 'submit' : 'blurAndSubmit'}
      />
    </AuthField>
  );
}
