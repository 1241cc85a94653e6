import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/components/layout/BottomSheet';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { DurationSheetBody, type DurationSheetBodyProps } from './DurationSheetBody';

interface DurationSheetProps extends DurationSheetBodyProps {
  visible: boolean;
  onClose: () => void;
}

/** Chooses the countdown's length. Every opening starts with the presets. */
export function DurationSheet({ visible, onClose, ...body }: DurationSheetProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <BottomSheet
      open={visible}
      onClose={onClose}
      label={t('timer.choose_duration')}
      scrimColor={theme.TIMER_SCRIM}
      style={styles.panel}
    >
      <View style={styles.below} />
      <DurationSheetBody {...body} />
    </BottomSheet>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    panel: { borderTopLeftRadius: 34, borderTopRightRadius: 34 },
    /** Without it the screen would show through under a sheet that a keyboard lifts. */
    below: {
      position: 'absolute',
      top: '100%',
      left: 0,
      right: 0,
      height: 1000,
      backgroundColor: theme.SHEET_PANEL_FILL,
    },
  }),
);
