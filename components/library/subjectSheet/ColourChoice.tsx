import { Pressable, StyleSheet, View } from 'react-native';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { COLOUR_ROW_H } from '@/lib/library/subjects/subjectSheetLayout';
import { SUBJECT_PALETTE } from '@/lib/library/subjects/subjects';
import { choiceGrid } from './choiceGrid';

interface ColourChoiceProps {
  chosen: string;
  onChoose: (colour: string) => void;
}

export function ColourChoice({ chosen, onChoose }: ColourChoiceProps) {
  const { theme } = useTheme();
  return (
    <View style={choiceGrid.grid}>
      {SUBJECT_PALETTE.map((colour) => {
        const selected = colour.toLowerCase() === chosen.toLowerCase();
        return (
          <Pressable
            key={colour}
            role="button"
            aria-label={t('folder.colour_a11y', { hex: colour })}
            aria-selected={selected}
            onPress={() => onChoose(colour)}
            style={({ pressed }) => [choiceGrid.cell, styles.cell, pressed && choiceGrid.pressed]}
          >
            <View style={[styles.ring, selected && { borderColor: theme.ACCENT }]}>
              <View style={[styles.dot, { backgroundColor: colour }]} />
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  cell: { height: COLOUR_ROW_H },
  ring: {
    width: 38,
    height: 38,
    borderRadius: 19,
    borderWidth: 2.5,
    borderColor: 'transparent',
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 28, height: 28, borderRadius: 14 },
});
