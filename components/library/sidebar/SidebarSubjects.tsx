import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import {
  SIDEBAR_SELECTED_INK,
  SIDEBAR_SELECTED_TINT,
  SIDEBAR_TILE,
  SIDEBAR_TILE_GRADIENT,
} from '@/lib/layout/sidebar';
import type { SidebarData } from '@/lib/library/sidebar';
import type { Subject } from '@/lib/library/subjects/subjects';
import { panelColours } from '@/lib/panels/panelColours';
import { gradFor } from '@/lib/theme/subjectGradients';
import { CARD_INK } from '@/lib/theme/subjectInks';
import { subjectIcon } from '../subjectIcon';

interface SidebarSubjectsProps extends Pick<SidebarData, 'subjects' | 'counts'> {
  markedId: string | null;
  onPress: (subject: Subject) => void;
}

export function SidebarSubjects({ subjects, counts, markedId, onPress }: SidebarSubjectsProps) {
  return subjects.map((subject) => (
    <SubjectRow
      key={subject.id}
      subject={subject}
      count={counts && (counts[subject.id] ?? 0)}
      marked={subject.id === markedId}
      onPress={() => onPress(subject)}
    />
  ));
}

interface SubjectRowProps {
  subject: Subject;
  count: number | null;
  marked: boolean;
  onPress: () => void;
}

function SubjectRow({ subject, count, marked, onPress }: SubjectRowProps) {
  const styles = useStyles();
  const { resolved } = useTheme();
  return (
    <Pressable
      role="button"
      aria-label={count === null ? subject.name : `${subject.name}, ${t('library.topic_count', { count })}`}
      aria-selected={marked}
      onPress={onPress}
      style={({ pressed }) => [styles.row, marked ? styles.marked : pressed && styles.pressed]}
    >
      <LinearGradient
        colors={gradFor(subject.color, resolved)}
        start={SIDEBAR_TILE_GRADIENT.start}
        end={SIDEBAR_TILE_GRADIENT.end}
        style={styles.tile}
      >
        <View style={styles.dim} />
        {subjectIcon(subject.id, CARD_INK, SIDEBAR_TILE.icon, undefined, subject.icon)}
      </LinearGradient>
      <Text numberOfLines={1} style={[styles.name, marked && styles.markedName]}>
        {subject.name}
      </Text>
      {count !== null && <Text style={styles.count}>{count}</Text>}
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme, scheme) => {
  const colours = panelColours(theme, scheme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      marginHorizontal: 10,
      paddingHorizontal: 8,
      borderRadius: 12,
    },
    marked: { backgroundColor: SIDEBAR_SELECTED_TINT },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    tile: {
      width: SIDEBAR_TILE.size,
      height: SIDEBAR_TILE.size,
      borderRadius: SIDEBAR_TILE.radius,
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
    },
    dim: { ...StyleSheet.absoluteFill, backgroundColor: theme.SUBJECT_CARD_DIM },
    name: { flex: 1, fontSize: 15, fontWeight: '500', letterSpacing: -0.2, color: colours.ink },
    markedName: { fontWeight: '700', color: SIDEBAR_SELECTED_INK[scheme] },
    count: { fontSize: 13, fontVariant: ['tabular-nums'], color: colours.quiet },
  });
});
