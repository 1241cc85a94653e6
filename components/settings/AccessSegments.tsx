import { Pressable, StyleSheet, View } from 'react-native';
import { FittedText } from '@/components/controls/FittedText';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { type CatalogueKey, t } from '@/i18n';
import { ACCESS_COLOURS } from '@/lib/settings/accessLook';

interface AccessSegmentsProps<Value extends string> {
  label: string;
  options: readonly { value: Value; label: CatalogueKey }[];
  chosen: Value;
  /** Spoken after each option. */
  hint?: string;
  onChoose: (value: Value) => void;
}

export function AccessSegments<Value extends string>(props: AccessSegmentsProps<Value>) {
  const { label, options, chosen, hint, onChoose } = props;
  const styles = useStyles();
  return (
    <View role="radiogroup" aria-label={label} style={styles.track}>
      {options.map((option) => {
        const on = option.value === chosen;
        return (
          <Pressable
            key={option.value}
            role="radio"
            aria-checked={on}
            accessibilityHint={hint}
            onPress={() => onChoose(option.value)}
            style={({ pressed }) => [
              styles.segment,
              on && styles.segmentOn,
              pressed && !on && styles.pressed,
            ]}
          >
            <FittedText style={[styles.label, on && styles.labelOn]}>{t(option.label)}</FittedText>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((_, scheme) => {
  const c = ACCESS_COLOURS[scheme];
  return StyleSheet.create({
    track: { flexDirection: 'row', padding: 3, borderRadius: 14, backgroundColor: c.segment },
    segment: {
      flex: 1,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 6,
      borderRadius: 11,
    },
    segmentOn: { backgroundColor: c.segmentOn, boxShadow: `0px 1px 4px ${c.shadow}` },
    pressed: { opacity: 0.6 },
    label: { fontSize: 15, fontWeight: '600', color: c.segmentInk },
    labelOn: { fontWeight: '700', color: c.ink },
  });
});
