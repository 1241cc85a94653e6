import { StyleSheet, Text } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { RecordingFlag } from '@/lib/backend/recordings';
import { flagTimeLabel } from '@/lib/recording/parts/recordingWords';
import { iconTileFill } from '@/lib/theme/iconTiles';

/** When a marked moment is, and what the student noted there. */
export function FlagRowBody({ offsetMs, note }: { offsetMs: number; note: RecordingFlag['note'] }) {
  const styles = useStyles();
  return (
    <>
      <Text style={styles.time}>{flagTimeLabel(offsetMs)}</Text>
      <Text numberOfLines={2} style={[styles.note, !note && styles.none]}>
        {note || t('flags.no_note')}
      </Text>
    </>
  );
}

const useStyles = createThemedStyles((theme, scheme) =>
  StyleSheet.create({
    time: {
      overflow: 'hidden',
      paddingVertical: 5,
      paddingHorizontal: 10,
      borderRadius: 14,
      fontSize: 13,
      fontWeight: '700',
      fontVariant: ['tabular-nums'],
      color: theme.RECORD_CORAL,
      backgroundColor: iconTileFill(theme.RECORD_CORAL, theme, scheme),
    },
    note: { flex: 1, fontSize: 15, lineHeight: 20, color: theme.TEXT_PRIMARY },
    none: { color: theme.STATE_DETAIL },
  }),
);
