import { Pressable, StyleSheet, View } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { SUBJECT_ICON_KEYS } from '@/lib/library/subjects/subjectIcons';
import { ICON_ROW_H } from '@/lib/library/subjects/subjectSheetLayout';
import { hexToRgba } from '@/lib/theme/colourMaths';
import { haptics } from '@/platform/haptics';
import { subjectIcon } from '../subjectIcon';
import { choiceGrid } from './choiceGrid';

interface IconChoiceProps {
  subjectId: string;
  colour: string;
  chosen: string;
  onChoose: (iconKey: string) => void;
}

export function IconChoice({ subjectId, colour, chosen, onChoose }: IconChoiceProps) {
  const styles = useStyles();
  return (
    <View style={choiceGrid.grid}>
      {SUBJECT_ICON_KEYS.map((key) => {
        const selected = key === chosen;
        return (
          <Pressable
            key={key}
            role="button"
            aria-label={t('folder.icon_a11y', { key })}
            aria-selected={selected}
            onPress={() => {
              haptics.impact('light');
              onChoose(key);
            }}
            style={({ pressed }) => [choiceGrid.cell, styles.cell, pressed && choiceGrid.pressed]}
          >
            <View
              style={[styles.tile, selected && [styles.chosen, { backgroundColor: hexToRgba(colour, 0.15) }]]}
            >
              {subjectIcon(subjectId, colour, 22, undefined, key)}
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    cell: { height: ICON_ROW_H },
    tile: {
      width: 46,
      height: 46,
      borderRadius: 14,
      borderWidth: 1.5,
      borderColor: theme.FIELD_BORDER,
      backgroundColor: theme.GLASS_A30,
      alignItems: 'center',
      justifyContent: 'center',
    },
    chosen: { borderColor: theme.ACCENT },
  }),
);
