import { StyleSheet, Text, View } from 'react-native';
import { useHubDraft } from '@/components/library/hub/useHubDraft';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { canRemovePreset } from '@/lib/timer/presets';
import { fmt } from '@/lib/timer/timerClock';
import { DurationFields } from './DurationFields';
import { DurationTiles } from './DurationTiles';
import { PresetMenu } from './PresetMenu';

export interface DurationSheetBodyProps {
  tiles: readonly number[];
  /** The length of the countdown; null while the stopwatch shows. */
  selected: number | null;
  onPick: (seconds: number) => void;
  onAdd: (seconds: number) => void;
  onEdit: (old: number, changed: number) => void;
  onRemove: (seconds: number) => void;
}

type SheetView =
  | { kind: 'tiles' }
  | { kind: 'menu'; preset: number }
  /** The preset to edit; null for a new length. */
  | { kind: 'fields'; preset: number | null };

export function DurationSheetBody(props: DurationSheetBodyProps) {
  const { tiles, selected, onPick, onAdd, onEdit, onRemove } = props;
  const styles = useStyles();
  const [view, setView] = useHubDraft<SheetView>('timer.sheet', { kind: 'tiles' });
  const showTiles = () => setView({ kind: 'tiles' });

  function titleOf(): string {
    if (view.kind === 'tiles') return t('duration_sheet.quick_start');
    if (view.kind === 'menu') return fmt(view.preset);
    if (view.preset === null) return t('duration_sheet.custom');
    return t('duration_sheet.edit_title', { time: fmt(view.preset) });
  }

  return (
    <View style={styles.body}>
      <Text role="heading" style={styles.title}>
        {titleOf()}
      </Text>
      {view.kind === 'tiles' && (
        <DurationTiles
          tiles={tiles}
          selected={selected}
          onPick={onPick}
          onHold={(preset) => setView({ kind: 'menu', preset })}
          onCustom={() => setView({ kind: 'fields', preset: null })}
        />
      )}
      {view.kind === 'menu' && (
        <PresetMenu
          canRemove={canRemovePreset(tiles)}
          onEdit={() => setView({ kind: 'fields', preset: view.preset })}
          onRemove={() => {
            onRemove(view.preset);
            showTiles();
          }}
          onCancel={showTiles}
        />
      )}
      {view.kind === 'fields' && (
        <DurationFields
          preset={view.preset}
          onCancel={showTiles}
          onSet={(seconds) => {
            if (view.preset === null) {
              onAdd(seconds);
              return;
            }
            onEdit(view.preset, seconds);
            showTiles();
          }}
        />
      )}
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    body: { paddingHorizontal: 20, paddingTop: 6, paddingBottom: 8, gap: 16 },
    title: {
      fontSize: 20,
      lineHeight: 26,
      fontWeight: '700',
      letterSpacing: -0.3,
      fontVariant: ['tabular-nums'],
      color: theme.TEXT_PRIMARY_ALT,
    },
  }),
);
