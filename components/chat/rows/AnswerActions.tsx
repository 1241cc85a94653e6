import { useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { t } from '@/i18n';
import { replyActions } from '@/lib/chat/replyActions';
import { useChat } from '../ChatContext';
import { RedoWithExpert } from './RedoWithExpert';
import { useReplies } from './Replies';
import { REPLY_ICON_INDENT, ReplyIcon } from './ReplyIcon';

interface AnswerActionsProps {
  rowId: string;
  /** The whole answer. */
  text: string;
  /** There is a question that the expert mode could answer as well. */
  redoable: boolean;
}

/** What a student can do with a complete answer. */
export function AnswerActions({ rowId, text, redoable }: AnswerActionsProps) {
  const { copied, onCopyMessage, openMenu } = useReplies();
  const isCopied = useStore(copied) === rowId;
  const readOnly = useStore(useChat().readOnly);
  const actions = useMemo(() => replyActions(text), [text]);
  const more = useRef<View>(null);
  return (
    <View style={styles.row}>
      {actions.copy && (
        <ReplyIcon
          glyph={isCopied ? 'check' : 'copy'}
          label={t(isCopied ? 'chat.copied' : 'chat.copy')}
          onPress={() => onCopyMessage(rowId, text)}
        />
      )}
      {!readOnly && (
        <ReplyIcon
          ref={more}
          glyph="more-horizontal"
          label={t('report.more')}
          onPress={() => openMenu({ rowId, button: more.current })}
        />
      )}
      {actions.redo && redoable && !readOnly && <RedoWithExpert rowId={rowId} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    marginLeft: REPLY_ICON_INDENT,
    marginTop: -2,
    marginBottom: -6,
  },
});
