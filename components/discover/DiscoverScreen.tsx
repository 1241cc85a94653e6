import { useRouter } from 'expo-router';
import { AccessibilityInfo, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useEasyReading } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { STORY_KEYS, storyA11yLabel, storyFacts, storyInk, storyWords } from '@/lib/discover/stories';
import { storyColumn, tapStep } from '@/lib/discover/storyPager';
import { shareInboxAvailable } from '@/lib/documents/share/shareInbox';
import { StoryFoot } from './StoryFoot';
import { StoryHead } from './StoryHead';
import { StoryPage } from './StoryPage';
import { useStoryPager } from './useStoryPager';

/** What is worth knowing about Quolo, in four pages to swipe or tap through. */
export function DiscoverScreen() {
  useLanguageUpdates();
  const router = useRouter();
  const window = useWindowDimensions();
  const column = storyColumn(window, useSafeAreaInsets());
  const facts = storyFacts(window.width, shareInboxAvailable());
  const inks = storyInk(useTheme().resolved, useEasyReading().palette);
  const { index, position, moveTo, ...pager } = useStoryPager(STORY_KEYS.length, column.width);

  const close = () => (router.canGoBack() ? router.back() : router.replace('/library'));

  function show(target: number | 'done') {
    if (target === 'done') return close();
    const story = STORY_KEYS[target];
    if (!story || target === index) return;
    moveTo(target);
    const words = storyWords(story, facts);
    AccessibilityInfo.announceForAccessibility(storyA11yLabel(target, STORY_KEYS.length, words));
  }

  function tap(pageX: number) {
    const left = (window.width - column.width) / 2;
    show(tapStep(index, STORY_KEYS.length, pageX - left, column.width));
  }

  return (
    <View style={[styles.screen, { backgroundColor: inks.ground }]}>
      <View style={{ width: column.width, height: column.height }}>
        <Animated.ScrollView
          {...pager}
          horizontal
          pagingEnabled
          bounces={false}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
        >
          {STORY_KEYS.map((story, place) => (
            <StoryPage
              key={story}
              story={story}
              shown={place === index}
              column={column}
              facts={facts}
              onTap={tap}
            />
          ))}
        </Animated.ScrollView>
        <View style={[styles.head, { top: column.topInset + 10 }]}>
          <StoryHead position={position} onSkip={close} />
        </View>
        <View style={[styles.foot, { bottom: column.footGap }]}>
          <StoryFoot
            index={index}
            position={position}
            inks={inks}
            onBack={() => show(index - 1)}
            onNext={() => show(index === STORY_KEYS.length - 1 ? 'done' : index + 1)}
          />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  head: { position: 'absolute', left: 0, right: 0 },
  foot: { position: 'absolute', left: 0, right: 0 },
});
