import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { onScrolled } from '@/components/layout/onScrolled';
import { useKeyboardHeight } from '@/components/layout/useKeyboardHeight';
import { createStore } from '@/lib/controls/store';
import { LIBRARY_PAD } from '@/lib/layout/libraryLayout';
import { TOP_GAP } from '@/lib/layout/topLine';
import { revealOffset } from '@/lib/library/subjects/newSubject';
import { DISMISS_BY_DRAG } from '@/platform/keyboard';
import { LiveCards } from './cards/LiveCards';
import { SubjectGrid } from './grid/SubjectGrid';
import { type LibraryScreenActions, useLibraryState } from './LibraryContext';
import { LibraryFade } from './LibraryFade';
import { LibraryHeader } from './LibraryHeader';
import { BOTTOM_INSET_AT_LEAST, NEW_CHAT_ROOM } from './NewChatButton';
import { QuickNotes } from './notes/QuickNotes';
import { SearchField } from './search/SearchField';
import { SearchResults } from './search/SearchResults';
import { useLibraryLayout, useSidebarLayout } from './useSidebarLayout';

interface LibraryScrollProps {
  ref: Ref<Pick<LibraryScreenActions, 'scrollIntoView'>>;
}

/** Everything that scrolls: the header, the search and the library's sections. */
export function LibraryScroll({ ref }: LibraryScrollProps) {
  const { wide, contentWidth, searchWidth } = useLibraryLayout();
  const { insets } = useSidebarLayout();
  const windowHeight = useWindowDimensions().height;
  const keyboardHeight = useKeyboardHeight();
  const dragging = useLibraryState((library) => library.liftedSubjectId !== null);
  const list = useRef<ScrollView>(null);
  const [scrollOffsetY] = useState(() => createStore(0));

  const bottomPadding = wide
    ? Math.max(insets.bottom, 16) + 24
    : Math.max(insets.bottom, BOTTOM_INSET_AT_LEAST) +
      NEW_CHAT_ROOM.below +
      NEW_CHAT_ROOM.button +
      NEW_CHAT_ROOM.above;

  useImperativeHandle(ref, () => ({
    scrollIntoView(span) {
      const visible = { top: insets.top, bottom: windowHeight - bottomPadding };
      const y = revealOffset(span, visible, scrollOffsetY.get());
      if (y !== null) list.current?.scrollTo({ y, animated: true });
    },
  }));

  return (
    <ScrollView
      ref={list}
      style={styles.list}
      contentContainerStyle={[
        styles.content,
        wide ? styles.wide : { width: contentWidth, paddingTop: 4 },
        { paddingBottom: bottomPadding + keyboardHeight },
      ]}
      scrollEnabled={!dragging}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={DISMISS_BY_DRAG}
      scrollEventThrottle={16}
      onScroll={onScrolled((_, y) => scrollOffsetY.set(y))}
    >
      <LibraryHeader />
      {searchWidth === null && <SearchField />}
      <SearchResults scrolled={scrollOffsetY} />
      <LibraryFade>
        <LiveCards />
        <QuickNotes />
        <SubjectGrid />
      </LibraryFade>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { alignSelf: 'center', paddingHorizontal: LIBRARY_PAD },
  wide: { width: '100%', paddingTop: TOP_GAP },
});
