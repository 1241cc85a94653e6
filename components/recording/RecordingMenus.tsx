import { View } from 'react-native';
import { AnchoredMenu } from '@/components/controls/AnchoredMenu';
import { NameDialog } from '@/components/controls/NameDialog';
import { t } from '@/i18n';
import { parseBackendDate } from '@/i18n/dates';
import { rowMeta } from '@/lib/recording/list/lessonWords';
import {
  checkRecordingTitle,
  RECORDING_TITLE_MAX,
  RECORDING_TITLE_TOO_LONG,
  recordingTitleAtCap,
} from '@/lib/recording/list/recordingChanges';
import { RecordingWords } from './RecordingLine';
import { useRecordingStyles } from './recordingStyles';
import type { RecordingActions } from './useRecordingActions';

/** The menus of the recordings, over the whole screen, and the form in which one is renamed. */
export function RecordingMenus({ actions }: { actions: RecordingActions }) {
  const styles = useRecordingStyles();
  const { moreMenu, heldMenu, itemsOf, rename, busyId, shareOverlay } = actions;
  return (
    <>
      <AnchoredMenu
        menu={moreMenu}
        items={itemsOf(moreMenu.opened)}
        width={260}
        align="end"
        dimScrim={false}
        panelShadow
        dismissLabel={t('recs.close_menu')}
      />
      <AnchoredMenu
        menu={heldMenu}
        items={itemsOf(heldMenu.opened)}
        width={260}
        dismissLabel={t('recs.close_menu')}
        renderLift={(row) => (
          <View style={styles.row}>
            <RecordingWords
              title={row.title}
              meta={rowMeta(row, parseBackendDate(row.created_at), new Date())}
            />
          </View>
        )}
      />
      <NameDialog
        visible={rename.row !== null}
        title={t('recs.rename_title')}
        value={rename.draft}
        onChange={rename.setDraft}
        placeholder={t('recs.rename_placeholder')}
        maxLength={RECORDING_TITLE_MAX}
        capLine={recordingTitleAtCap(rename.draft) ? RECORDING_TITLE_TOO_LONG() : null}
        canSave={checkRecordingTitle(rename.draft).ok}
        pending={busyId !== null}
        onCancel={rename.cancel}
        onSave={() => void rename.save()}
      />
      {shareOverlay}
    </>
  );
}
