import { StyleSheet, Text, View } from 'react-native';
import { BlurView } from '@/components/controls/BlurView';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import type { Topic } from '@/lib/backend/topics';
import { displayTopicTitle } from '@/lib/chat/entry/topicEntry';
import { formatAgo } from '@/lib/library/formatAgo';
import { PinIcon } from './PinIcon';
import { TopicPicture } from './TopicPicture';
import { useTopicPicture } from './useTopicPicture';

interface TopicNoteCardBodyProps {
  topic: Topic;
  iconToken: string | null;
}

/** A note as a sheet of ruled paper: its name, how long ago it was touched, and its picture. */
export function TopicNoteCardBody({ topic, iconToken }: TopicNoteCardBodyProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { picture, onFailure } = useTopicPicture(topic, iconToken);
  return (
    <BlurView style={styles.paper}>
      <View style={styles.margin} />
      <View style={styles.words}>
        <View style={styles.titleRow}>
          {topic.is_pinned && <PinIcon color={theme.TEXT_SECONDARY} />}
          <Text numberOfLines={1} style={styles.title}>
            {displayTopicTitle(topic.title)}
          </Text>
        </View>
        <View style={[styles.rule, !picture && styles.ruleAlone]} />
        <Text numberOfLines={1} style={styles.time}>
          {formatAgo(topic.updated_at || topic.created_at)}
        </Text>
      </View>
      <TopicPicture
        picture={picture}
        onFailure={onFailure}
        stillStyle={styles.still}
        iconStyle={styles.icon}
      />
    </BlurView>
  );
}

/** Where the writing begins, right of the margin. */
const TEXT_LEFT = 34;

const useStyles = createThemedStyles((theme) => {
  const hairline = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    paper: {
      height: 96,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      borderRadius: 22,
      borderWidth: hairline,
      borderColor: theme.NOTE_BORDER,
      backgroundColor: theme.NOTE_PAPER,
    },
    /** Two lines, 5 points apart. */
    margin: {
      position: 'absolute',
      top: 0,
      bottom: 0,
      left: 18,
      width: 6,
      borderLeftWidth: 1,
      borderRightWidth: 1,
      borderColor: theme.NOTE_MARGIN_LINE,
    },
    words: { flex: 1, paddingLeft: TEXT_LEFT },
    titleRow: { flexDirection: 'row', alignItems: 'center', gap: 5, paddingRight: 10 },
    title: { flexShrink: 1, fontSize: 14, fontWeight: '700', color: theme.NOTE_TITLE },
    rule: { height: 1, marginVertical: 7, marginLeft: -TEXT_LEFT, backgroundColor: theme.NOTE_DIVIDER },
    ruleAlone: { marginRight: 12 },
    time: { paddingRight: 10, fontSize: 12, color: theme.NOTE_BODY },
    still: {
      width: 104,
      height: 58,
      borderRadius: 10,
      borderWidth: hairline,
      borderColor: theme.NOTE_DIVIDER,
    },
    icon: { width: 40, height: 40, borderRadius: 8 },
  });
});
