import { type ColorValue, Text, View } from 'react-native';
import { TopicPicture } from '@/components/library/notes/TopicPicture';
import { useTopicPicture } from '@/components/library/notes/useTopicPicture';
import type { Topic } from '@/lib/backend/topics';
import { displayTopicTitle } from '@/lib/chat/entry/topicEntry';
import { topicRowSubtext } from '@/lib/library/rowTexts';
import { type RowHighlight, useTopicRowLook, useTopicRowStyles } from './topicRowLook';

interface TopicCardBodyProps {
  topic: Topic;
  iconToken: string | null;
  titleColor?: ColorValue;
}

/** What a topic's row says: its title, when it was last touched, its materials, and its picture. */
export function TopicCardBody({ topic, iconToken, titleColor }: TopicCardBodyProps) {
  const styles = useTopicRowStyles();
  const look = useTopicRowLook();
  const picture = useTopicPicture(topic, iconToken);
  const titleInk = titleColor ?? look?.ink;
  return (
    <>
      <View style={styles.words}>
        <Text
          numberOfLines={1}
          style={[styles.title, look?.titleFont, titleInk !== undefined && { color: titleInk }]}
        >
          {displayTopicTitle(topic.title)}
        </Text>
        <Text numberOfLines={1} style={[styles.sub, look?.subFont, look && { color: look.quiet }]}>
          {topicRowSubtext(topic)}
        </Text>
      </View>
      <TopicPicture {...picture} stillStyle={styles.still} iconStyle={styles.icon} />
    </>
  );
}

/** The copy of a row that is lifted out of the list. */
export function TopicRowLift({
  topic,
  iconToken,
  highlight,
}: Omit<TopicCardBodyProps, 'titleColor'> & { highlight?: RowHighlight }) {
  const styles = useTopicRowStyles();
  const look = useTopicRowLook();
  return (
    <View
      style={[
        styles.row,
        { flex: 1, backgroundColor: look?.cardFill },
        highlight && { backgroundColor: highlight.fill },
      ]}
    >
      <TopicCardBody topic={topic} iconToken={iconToken} titleColor={highlight?.ink} />
    </View>
  );
}
