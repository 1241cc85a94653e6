import { StyleSheet, View } from 'react-native';
import { AssistantMessage } from '@/components/answer/AssistantMessage';
import { useStore } from '@/components/controls/useStore';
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
  const topicId = useStore(useChat().home.topicId);
  const { text, streaming = false, serverId } = row;
  return (
    <View style={styles.answer}>
      <ReadableAnswer rowId={row.id} text={text}>
        <AssistantMessage
          text={text}
          topicId={topicId}
          streaming={streaming}
          messageId={streaming ? undefined : serverId}
        />
      </ReadableAnswer>
      {!streaming && <AnswerActions row={row} redoable={redoable} />}
    </View>
  );
}

const styles = StyleSheet.create({ answer: { marginTop: 3, marginBottom: 4 } });
