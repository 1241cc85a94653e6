import { Pressable, StyleSheet, View } from 'react-native';
import { FittedText } from '@/components/controls/FittedText';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { ACCESS_COLOURS } from '@/lib/settings/accessLook';
import { backgroundLabel, backgroundSwatch, easyPalette } from '@/lib/settings/easyPalettes';
import { EASY_BACKGROUNDS, type EasyBackground } from '@/lib/settings/easyReading';
import { useAccessColours } from './accessStyles';

interface BackgroundChoiceProps {
  chosen: EasyBackground;
  hint?: string;
  onChoose: (background: EasyBackground) => void;
}

export function BackgroundChoice({ chosen, hint, onChoose }: BackgroundChoiceProps) {
  const styles = useStyles();
  const { ink } = useAccessColours();
  const { resolved } = useTheme();
  return (
    <View role="radiogroup" aria-label={t('easy.background')} style={styles.swatches}>
      {EASY_BACKGROUNDS.map((background) => {
        const on = background === chosen;
        const color = easyPalette(background, resolved)?.ink ?? ink;
        return (
          <Pressable
            key={background}
            role="radio"
            aria-checked={on}
            accessibilityHint={hint}
            onPress={() => onChoose(background)}
            style={[
              styles.swatch,
              on && styles.chosen,
              { backgroundColor: backgroundSwatch(background, resolved) },
            ]}
          >
            <FittedText style={[styles.name, on && styles.nameOn, { color }]}>
              {t(backgroundLabel(background, resolved))}
            </FittedText>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((_, scheme) => {
  const c = ACCESS_COLOURS[scheme];
  return StyleSheet.create({
    swatches: { flexDirection: 'row', gap: 8 },
    swatch: {
      flex: 1,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 4,
      borderRadius: 14,
      borderWidth: 1.5,
      borderColor: c.chipLine,
    },
    chosen: { borderWidth: 2.5, borderColor: c.knobOn },
    name: { fontSize: 14, fontWeight: '600' },
    nameOn: { fontWeight: '700' },
  });
});
