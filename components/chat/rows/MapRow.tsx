import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { ConceptMapCard } from '@/components/study/map/ConceptMapCard';
import { displayTopicTitle } from '@/lib/chat/entry/topicEntry';
import type { ChatRow } from '@/lib/chat/thread/thread';
import type { MapState } from '@/lib/study/map/conceptMap';
import { ChatSubjectName, useChat } from '../ChatContext';

interface MapRowProps {
  row: Pick<ChatRow, 'serverId'>;
  map: MapState;
}

/** A map that was made in the chat, in place of an answer. */
export function MapRow({ row: { serverId }, map }: MapRowProps) {
  const { home, thread, locked, maps } = useChat();
  const title = displayTopicTitle(useStore(home.title));
  const subtitle = [useContext(ChatSubjectName), title].filter(Boolean).join(' · ');
  return (
    <View style={styles.row}>
      <ConceptMapCard
        messageId={serverId}
        conversationId={useStore(thread.id)}
        state={map}
        subtitle={subtitle}
        blocked={useStore(locked)}
        onRetry={() => serverId !== undefined && void maps.onMapRetry(serverId)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { width: '100%', marginTop: 3, marginBottom: 4 } });
