import { AnchoredMenu } from '@/components/controls/AnchoredMenu';
import { EditTopicDialog } from '@/components/library/EditTopicDialog';
import { t } from '@/i18n';
import type { Subject } from '@/lib/library/subjects/subjects';
import { TOPIC_MENU_EST_HEIGHT, topicMenuItems } from '@/lib/library/topicMenu';
import { TopicRowLift } from './TopicCardBody';
import type { RowHighlight } from './topicRowLook';
import type { TopicMenuHandle } from './useTopicMenu';

interface TopicMenuProps {
  handle: TopicMenuHandle;
  /** Where a topic can be moved. */
  subjects: readonly Subject[];
  iconToken: string | null;
  /** The chat's topic. */
  currentId: number | null;
  highlight: RowHighlight;
  onEditing: (editing: boolean) => void;
}

/** The menu of a topic that is being held, over the whole chat, and the form that it leads to. */
export function TopicMenu(props: TopicMenuProps) {
  const { handle, subjects, iconToken, currentId, highlight, onEditing } = props;
  const { menu, editDialog, edit } = handle;
  return (
    <>
      <AnchoredMenu
        menu={menu}
        items={topicMenuItems({ is_pinned: menu.opened?.is_pinned ?? false })}
        estimatedSheetHeight={TOPIC_MENU_EST_HEIGHT}
        dismissLabel={t('topics.close_menu')}
        renderLift={(topic) => (
          <TopicRowLift
            topic={topic}
            iconToken={iconToken}
            highlight={topic.id === currentId ? highlight : undefined}
          />
        )}
      />
      <EditTopicDialog
        ref={editDialog}
        title={t('topics.edit_topic')}
        subjects={subjects}
        onSave={edit}
        onOpenChange={onEditing}
      />
    </>
  );
}
