import { StyleSheet, Text, View } from 'react-native';
import { useEasyReadingPrefs } from '@/components/theme/easyReading';
import { type CatalogueKey, t } from '@/i18n';
import { FADED_OPTIONS, optionPress } from '@/lib/settings/accessTab';
import { type EasyReadingPrefs, type EasySpacing, easyReadingStore } from '@/lib/settings/easyReading';
import { AccessSegments } from './AccessSegments';
import { useAccessCardStyles, useAccessColours } from './accessStyles';
import { BackgroundChoice } from './BackgroundChoice';
import { FontChoice } from './FontChoice';
import { ReadingPreview } from './ReadingPreview';
import { SwitchCard } from './SwitchCard';
import { useEveryEasyFont } from './useEveryEasyFont';

const SPACINGS: readonly { value: EasySpacing; label: CatalogueKey }[] = [
  { value: 'normal', label: 'easy.spacing_normal' },
  { value: 'wide', label: 'easy.spacing_wide' },
  { value: 'wider', label: 'easy.spacing_wider' },
];

export function ReadingTab() {
  const prefs = useEasyReadingPrefs();
  useEveryEasyFont();
  return (
    <>
      <SwitchCard
        title={t('easy.turn_on')}
        sub={t('easy.turn_on_sub')}
        on={prefs.on}
        onChange={(on) => easyReadingStore.set({ on })}
      />
      <ReadingPreview prefs={prefs} />
      <ReadingOptions prefs={prefs} />
    </>
  );
}

function ReadingOptions({ prefs: { on, font, spacing, background } }: { prefs: EasyReadingPrefs }) {
  const styles = useAccessCardStyles();
  const { accent } = useAccessColours();
  const hint = on ? undefined : t('access.faded_hint');
  const choose = (patch: Partial<EasyReadingPrefs>) => easyReadingStore.set(optionPress(on, patch));
  return (
    <View style={styles.card}>
      <View style={[options.body, !on && options.faded]}>
        <View>
          <Text style={styles.section}>{t('easy.font')}</Text>
          <FontChoice chosen={font} hint={hint} onChoose={(next) => choose({ font: next })} />
        </View>
        <View>
          <Text style={styles.section}>{t('easy.spacing')}</Text>
          <AccessSegments
            label={t('easy.spacing')}
            options={SPACINGS}
            chosen={spacing}
            hint={hint}
            onChoose={(next) => choose({ spacing: next })}
          />
        </View>
        <View>
          <Text style={styles.section}>{t('easy.background')}</Text>
          <BackgroundChoice
            chosen={background}
            hint={hint}
            onChoose={(next) => choose({ background: next })}
          />
        </View>
      </View>
      {!on && <Text style={[options.why, { color: accent }]}>{t('access.faded_line')}</Text>}
    </View>
  );
}

const options = StyleSheet.create({
  body: { gap: 18 },
  faded: { opacity: FADED_OPTIONS },
  why: { marginTop: 14, fontSize: 14, lineHeight: 19, fontWeight: '600' },
});
