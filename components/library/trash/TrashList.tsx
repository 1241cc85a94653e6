import { useCallback } from 'react';
import { LayoutAnimation, SectionList, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { READING_MAX_WIDTH } from '@/lib/layout/readingColumn';
import type { RecentlyDeleted, RecentlyDeletedState } from '@/lib/library/trash/recentlyDeleted';
import { rowDotColour, type TrashColours } from '@/lib/library/trash/trashColours';
import { type TrashRow, trashGroups } from '@/lib/library/trash/trashRows';
import { useGroupedRow } from '../groupedRows';
import { Row } from './Row';

const CLOSE_GAP_MS = 200;

interface TrashListProps {
  rows: readonly TrashRow[];
  state: RecentlyDeletedState;
  trash: RecentlyDeleted;
  colours: TrashColours;
  /** Points to keep free under the last row. */
  room: number;
}

export function TrashList({ rows, state, trash, colours, room }: TrashListProps) {
  const styles = useStyles();
  const { resolved } = useTheme();
  const grouped = useGroupedRow();
  const { selecting, selected, busy, leaving } = state;
  const sections = trashGroups(rows).map(({ rows: data, ...group }) => ({ ...group, data }));

  const restore = useCallback((row: TrashRow) => void trash.act([row], 'restore'), [trash]);
  const drop = useCallback(
    (row: TrashRow) => {
      LayoutAnimation.configureNext({ duration: CLOSE_GAP_MS, update: { type: 'easeInEaseOut' } });
      trash.dropRow(row);
    },
    [trash],
  );

  return (
    <SectionList
      sections={sections}
      keyExtractor={(row) => row.key}
      initialNumToRender={14}
      stickySectionHeadersEnabled={false}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.column, { paddingBottom: room }]}
      renderSectionHeader={({ section: { label, note } }) => (
        <View style={styles.head}>
          <Text role="heading" aria-level={2} style={styles.label}>
            {label}
          </Text>
          <Text style={styles.note}>{note}</Text>
        </View>
      )}
      renderItem={({ item: row, index, section }) => (
        <View style={grouped(index, section.data.length)}>
          <Row
            row={row}
            colours={colours}
            dot={rowDotColour(row, colours, resolved)}
            selecting={selecting}
            ticked={selected.has(row.key)}
            busy={busy.has(row.key)}
            leaving={leaving.has(row.key)}
            divider={index > 0}
            onToggle={trash.toggle}
            onRestore={restore}
            onGone={drop}
          />
        </View>
      )}
    />
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    column: { width: '100%', maxWidth: READING_MAX_WIDTH, alignSelf: 'center', paddingHorizontal: 20 },
    head: {
      flexDirection: 'row',
      alignItems: 'baseline',
      justifyContent: 'space-between',
      gap: 12,
      paddingTop: 16,
      paddingBottom: 8,
      paddingHorizontal: 4,
    },
    label: { flexShrink: 1, fontSize: 17, fontWeight: '700', color: theme.TEXT_PRIMARY_ALT },
    note: { fontSize: 13, color: theme.MODAL_SUBTEXT },
  }),
);
