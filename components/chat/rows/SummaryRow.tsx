import { StyleSheet, View } from 'react-native';
import { AssistantMessage } from '@/components/answer/AssistantMessage';
import { useStore } from '@/components/controls/useStore';
import { useRecorder } from '@/components/recording/RecorderProvider';
import { FullSummaryCard } from '@/components/study/summary/FullSummaryCard';
import type { ChatRow, FullSummaryState } from '@/lib/chat/thread/thread';
import { recordingHoldsMic } from '@/lib/recording/capture/microphoneTurns';
import { answerOwner } from '@/lib/voice/reader';
import { useChat } from '../ChatContext';
import { ReadableAnswer } from '../voice/ReadableAnswer';
import { useReplies } from './Replies';

/** A full summary that was asked for in the chat. */
export function SummaryRow({ row, summary }: { row: ChatRow; summary: FullSummaryState }) {
  const { id, text, serverId } = row;
  const { home, locked, summaries, study } = useChat();
  const { copied, onCopyMessage } = useReplies();
  const topicId = useStore(home.topicId);
  const blocked = useStore(locked);
  const mapping = useStore(study.mapping);
  const capturing = useRecorder(({ phase }) => recordingHoldsMic(phase));
  const canMap = serverId !== undefined && home.exists() && !blocked;
  return (
    <View style={styles.row}>
      <FullSummaryCard
        messageId={serverId}
        text={text}
        summary={summary}
        blocked={blocked}
        onRetry={() => serverId !== undefined && void summaries.onSummaryRetry(serverId)}
        onCopy={() => onCopyMessage(id, text)}
        copied={useStore(copied) === id}
        capturing={capturing}
        readOwner={answerOwner(id)}
        onMap={canMap ? () => void study.onConceptMap(serverId) : undefined}
        mapping={serverId !== undefined && mapping === serverId}
      >
        <ReadableAnswer rowId={id} text={text}>
          <AssistantMessage text={text} topicId={topicId} messageId={serverId} />
        </ReadableAnswer>
      </FullSummaryCard>
    </View>
  );
}

const styles = StyleSheet.create({ row: { width: '100%', marginTop: 3, marginBottom: 4 } });
