import { type ReactNode, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { onScrolled } from '@/components/layout/onScrolled';
import { sidebarScroll } from '@/lib/library/sidebar';

interface SidebarScrollProps {
  /** The subjects are there: only then is there anything to scroll. */
  filled: boolean;
  children: ReactNode;
}

/** Opens where the student left the sidebar, on whichever screen that was. */
export function SidebarScroll({ filled, children }: SidebarScrollProps) {
  const list = useRef<ScrollView>(null);
  const restored = useRef(false);

  function restore(): void {
    if (restored.current || !filled) return;
    list.current?.scrollTo({ y: sidebarScroll.get(), animated: false });
    restored.current = true;
  }

  return (
    <ScrollView
      ref={list}
      style={styles.list}
      contentContainerStyle={styles.content}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onContentSizeChange={restore}
      onScroll={onScrolled((_, y) => {
        if (restored.current) sidebarScroll.set(y);
      })}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, content: { paddingBottom: 12 } });
