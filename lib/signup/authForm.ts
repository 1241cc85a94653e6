import { t } from '@/i18n';
import { type BirthEntry, isBirthEntered } from '@/lib/account/birth';
import type { CountryCode } from './countries';

export const PASSWORD_MIN_LENGTH = 8;

export interface PasswordRule {
  key: 'length';
  label: string;
  met: boolean;
}

export interface SignUpFormValues {
  email: string;
  password: string;
  birth: BirthEntry;
  country: CountryCode | null;
  /** The terms and the privacy policy. */
  agreed: boolean;
  /** That an AI can be wrong. */
  understood: boolean;
  busy: boolean;
}

export const passwordRules = (password: string): PasswordRule[] => [
  {
    key: 'length',
    label: t('auth.rule_length', { count: PASSWORD_MIN_LENGTH }),
    met: password.length >= PASSWORD_MIN_LENGTH,
  },
];

export const isPasswordValid = (password: string): boolean => passwordRules(password).every(({ met }) => met);

/** A password may be made of spaces; an address may not. */
export const canSignIn = (email: string, password: string, busy: boolean): boolean =>
  !busy && email.trim() !== '' && password !== '';

export const canCreateAccount = (form: SignUpFormValues): boolean =>
  !form.busy &&
  form.email.trim() !== '' &&
  isPasswordValid(form.password) &&
  isBirthEntered(form.birth) &&
  form.country !== null &&
  form.agreed &&
  form.understood;

/** Seconds as "1:05", rounded up, so that 0:00 means that the wait is over. */
export function formatCountdown(seconds: number): string {
  const whole = Math.max(0, Math.ceil(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
