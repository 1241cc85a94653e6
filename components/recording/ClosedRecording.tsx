import type { Ref } from 'react';
import { Pressable, type View } from 'react-native';
import { HoldForMenu, menuAction } from '@/components/controls/HoldForMenu';
import type { AnchoredMenuHandle } from '@/components/controls/useAnchoredMenu';
import { t } from '@/i18n';
import type { Recording } from '@/lib/backend/recordings';
import type { RecordingRow } from '@/lib/recording/list/recordingRow';
import { RecordingWords, RowSpinner } from './RecordingLine';
import { useRecordingStyles } from './recordingStyles';

interface ClosedRecordingProps {
  recording: Recording;
  row: RecordingRow;
  menu: AnchoredMenuHandle<Recording>;
  lineRef: Ref<View>;
  onPress: () => void;
}

/** A recording that isn't open: one line to press, or to hold for its menu. */
export function ClosedRecording({ recording, row, menu, lineRef, onPress }: ClosedRecordingProps) {
  const styles = useRecordingStyles();
  const { doors, progress } = row;
  return (
    <HoldForMenu menu={menu} payload={recording} enabled={doors.longPress} touchAction="pan-y">
      <Pressable
        ref={lineRef}
        role="button"
        aria-label={row.label}
        accessibilityHint={row.meta}
        aria-expanded={false}
        {...(progress !== null && {
          'aria-valuemin': 0,
          'aria-valuemax': 100,
          'aria-valuenow': Math.floor(progress * 100),
        })}
        {...(doors.longPress && menuAction(() => menu.open(recording), t('recs.row_actions')))}
        disabled={row.tap === null}
        onPress={onPress}
        style={({ pressed }) => [styles.row, pressed && styles.rowPressed]}
      >
        <RecordingWords title={recording.title} meta={row.meta} progress={progress} />
        {row.busy && <RowSpinner />}
      </Pressable>
    </HoldForMenu>
  );
}
