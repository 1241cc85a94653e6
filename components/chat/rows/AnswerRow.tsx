import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AssistantMessage } from '@/components/answer/AssistantMessage';
import { useStore } from '@/components/controls/useStore';
import { textOf } from '@/lib/chat/rows/growingRow';
import type { ChatRow } from '@/lib/chat/thread/thread';
import { useChat } from '../ChatContext';
import { ReadableAnswer } from '../voice/ReadableAnswer';
import { AnswerActions } from './AnswerActions';

interface AnswerRowProps {
  row: ChatRow;
  /** There is a question that the expert mode could answer as well. */
  redoable: boolean;
}

/** An answer of the tutor's, with what can be done with it once it is complete. */
export function AnswerRow({ row, redoable }: AnswerRowProps) {
  return (
    <View style={styles.answer}>
      <AnswerText row={row} />
      {!row.streaming && <AnswerActions row={row} redoable={redoable} />}
    </View>
  );
}

/** The answer itself. While it arrives, only this is drawn again. */
function AnswerText({ row }: { row: ChatRow }) {
  const { home, live } = useChat();
  const topicId = useStore(home.topicId);
  const { id, streaming = false, serverId } = row;
  const text = useSyncExternalStore(live.rows.subscribe, () =>
    streaming ? textOf(live.rows, row) : row.text,
  );
  return (
    <ReadableAnswer rowId={id} text={text}>
      <AssistantMessage
        text={text}
        topicId={topicId}
        streaming={streaming}
        messageId={streaming ? undefined : serverId}
      />
    </ReadableAnswer>
  );
}

const styles = StyleSheet.create({ answer: { marginTop: 3, marginBottom: 4 } });
