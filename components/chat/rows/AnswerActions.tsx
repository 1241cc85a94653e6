import { useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { useRecorder } from '@/components/recording/RecorderProvider';
import { FileExportButton } from '@/components/study/FileExportButton';
import { useTheme } from '@/components/theme/ThemeProvider';
import { ReadAloudButton } from '@/components/voice/ReadAloudButton';
import { SpokenReplyMark } from '@/components/voice/SpokenMarks';
import { t } from '@/i18n';
import { replyActions } from '@/lib/chat/rows/replyActions';
import type { ChatRow } from '@/lib/chat/thread/thread';
import { recordingHoldsMic } from '@/lib/recording/capture/microphoneTurns';
import { answerOwner } from '@/lib/voice/reader';
import { useChat } from '../ChatContext';
import { SpokenLine } from '../voice/SpokenLine';
import { RedoWithExpert } from './RedoWithExpert';
import { useReplies } from './Replies';
import { REPLY_ICON_GLYPH, REPLY_ICON_INDENT, REPLY_ICON_STYLE, ReplyIcon } from './ReplyIcon';

interface AnswerActionsProps {
  /** Holds the whole answer. */
  row: ChatRow;
  /** There is a question that the expert mode could answer as well. */
  redoable: boolean;
}

/** What a student can do with a complete answer. */
export function AnswerActions({ row, redoable }: AnswerActionsProps) {
  const { id: rowId, text, spoken = false, interrupted = false } = row;
  const { theme } = useTheme();
  const capturing = useRecorder(({ phase }) => recordingHoldsMic(phase));
  const { copied, onCopyMessage, openMenu } = useReplies();
  const isCopied = useStore(copied) === rowId;
  const readOnly = useStore(useChat().readOnly);
  const actions = useMemo(() => replyActions(text), [text]);
  const more = useRef<View>(null);
  return (
    <View style={styles.row}>
      {actions.copy && (
        <ReadAloudButton
          owner={answerOwner(rowId)}
          text={text}
          capturing={capturing}
          color={theme.INK_DIM}
          style={REPLY_ICON_STYLE}
          size={REPLY_ICON_GLYPH}
        />
      )}
      {actions.copy && (
        <ReplyIcon
          glyph={isCopied ? 'check' : 'copy'}
          label={t(isCopied ? 'chat.copied' : 'chat.copy')}
          onPress={() => onCopyMessage(rowId, text)}
        />
      )}
      {actions.copy && (
        <FileExportButton what={{ kind: 'answer', text }} color={theme.INK_DIM} style={REPLY_ICON_STYLE} />
      )}
      {actions.files.map((file, place) => (
        <FileExportButton key={String(place)} what={file} color={theme.INK_DIM} style={REPLY_ICON_STYLE} />
      ))}
      {!readOnly && (
        <ReplyIcon
          ref={more}
          glyph="more-horizontal"
          label={t('report.more')}
          onPress={() => openMenu({ rowId, button: more.current })}
        />
      )}
      <SpokenLine row={row}>
        <SpokenReplyMark spoken={spoken} interrupted={interrupted} />
      </SpokenLine>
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
