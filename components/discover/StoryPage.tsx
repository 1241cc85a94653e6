import { LinearGradient } from 'expo-linear-gradient';
import { type GestureResponderEvent, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useEasyReading } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import {
  STORY_KEYS,
  type StoryFacts,
  type StoryKey,
  storyA11yLabel,
  storyColours,
  storyInk,
  storyWords,
} from '@/lib/discover/stories';
import { type StoryColumn, tintHeight } from '@/lib/discover/storyPager';
import { hexToRgba } from '@/lib/theme/colourMaths';
import { DiscoverArt } from './DiscoverArt';
import { FOOT_HEIGHT } from './StoryFoot';
import { HEAD_HEIGHT } from './StoryHead';

interface StoryPageProps {
  story: StoryKey;
  shown: boolean;
  column: StoryColumn;
  facts: StoryFacts;
  /** A touch on the picture, at this distance from the window's left edge. */
  onTap: (pageX: number) => void;
}

export function StoryPage({ story, shown, column, facts, onTap }: StoryPageProps) {
  const { resolved } = useTheme();
  const easy = useEasyReading();
  const words = storyWords(story, facts);
  const { tint, eyebrow } = storyColours[story][resolved];
  const { ground, title, body } = storyInk(resolved, easy.palette);
  const footHeight = column.footGap + FOOT_HEIGHT + 16;
  const spoken = storyA11yLabel(STORY_KEYS.indexOf(story), STORY_KEYS.length, words);
  const tap = ({ nativeEvent }: GestureResponderEvent) => onTap(nativeEvent.pageX);
  return (
    <View aria-hidden={!shown} style={{ width: column.width, height: column.height }}>
      <Pressable
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        tabIndex={-1}
        onPress={tap}
        style={[
          styles.tint,
          column.framed && styles.framedTint,
          {
            height: tintHeight(column.height, column.topInset),
            paddingTop: column.topInset + HEAD_HEIGHT,
            backgroundColor: tint,
          },
        ]}
      >
        <DiscoverArt feature={story} scheme={resolved} facts={facts} style={styles.art} />
      </Pressable>
      <View style={styles.rest}>
        <ScrollView
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.words, { paddingBottom: footHeight }]}
        >
          <View accessible role="group" aria-label={spoken}>
            <Text style={[styles.eyebrow, easy.text(12, '700'), { color: eyebrow }]}>
              {words.eyebrow.toUpperCase()}
            </Text>
            <Text maxFontSizeMultiplier={1.3} style={[styles.title, easy.text(30, '700'), { color: title }]}>
              {words.title}
            </Text>
            <Text maxFontSizeMultiplier={1.5} style={[styles.body, easy.text(15.5), { color: body }]}>
              {words.body}
            </Text>
          </View>
        </ScrollView>
        {/* On a small phone the words reach behind the buttons, and would be seen between and below them. */}
        <LinearGradient
          colors={[hexToRgba(ground, 0), ground, ground]}
          locations={[0, 0.25, 1]}
          style={[styles.fade, { height: footHeight }]}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  tint: {
    justifyContent: 'flex-end',
    paddingHorizontal: 24,
    paddingBottom: 10,
    overflow: 'hidden',
    borderBottomLeftRadius: 28,
    borderBottomRightRadius: 28,
  },
  framedTint: { borderRadius: 28 },
  art: {
    transform: [{ scale: 1.08 }],
    transformOrigin: 'bottom center',
    boxShadow: '0px 4px 24px rgba(20,16,50,0.07)',
  },
  rest: { flex: 1, overflow: 'hidden' },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
  words: { paddingHorizontal: 24, paddingTop: 22 },
  eyebrow: { fontSize: 12, fontWeight: '700', letterSpacing: 1.1 },
  title: { marginTop: 6, fontSize: 30, lineHeight: 36, fontWeight: '700', letterSpacing: -0.6 },
  body: { marginTop: 10, fontSize: 15.5, lineHeight: 23 },
});
