import { StyleSheet, Text, View } from 'react-native';
import type { KeepInViewHandle } from '@/components/layout/useKeepInView';
import { t } from '@/i18n';
import type { BirthEntry } from '@/lib/account/birth';
import type { CountryCode } from '@/lib/signup/countries';
import { createAuthStyles } from '../authStyles';
import { BirthField } from './BirthField';
import { CountryField } from './CountryField';

interface AgeFieldsProps {
  birth: BirthEntry;
  onBirth: (birth: BirthEntry) => void;
  country: CountryCode | null;
  onCountry: (country: CountryCode) => void;
  disabled: boolean;
  keepInView: KeepInViewHandle;
}

/** What the backend needs to tell whether a student is old enough where they live. */
export function AgeFields({ birth, onBirth, country, onCountry, disabled, keepInView }: AgeFieldsProps) {
  const styles = useStyles();
  return (
    <>
      <View ref={keepInView.attachField('age')}>
        <BirthField
          value={birth}
          onChange={onBirth}
          disabled={disabled}
          onFocus={keepInView.focusOn('age')}
        />
      </View>
      <View>
        <CountryField value={country} onChange={onCountry} disabled={disabled} />
        <Text style={styles.note}>{t('auth.age_note')}</Text>
      </View>
    </>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({ note: { marginTop: 8, fontSize: 12, lineHeight: 17, color: palette.AUTH_FAINT } }),
);
