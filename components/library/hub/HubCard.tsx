import { useNavigation, useRouter } from 'expo-router';
import { type ReactNode, useRef } from 'react';
import {
  type LayoutChangeEvent,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  type View,
  type ViewStyle,
} from 'react-native';
import { isWide } from '@/lib/layout/layoutClass';
import { SIDEBAR_HREF } from '@/lib/layout/sidebar';
import { type HubPage, showHub } from '@/lib/library/hub';

interface HubCardProps {
  to: HubPage;
  style?: StyleProp<ViewStyle>;
  /** Without one, the texts on the card are read. */
  accessibilityLabel?: string;
  onLayout?: (event: LayoutChangeEvent) => void;
  children: ReactNode;
}

/** Opens its page: a screen of its own on phones; on wide windows a page that grows out of the card. */
export function HubCard({ to, style, accessibilityLabel, onLayout, children }: HubCardProps) {
  const router = useRouter();
  const navigation = useNavigation();
  const wide = isWide(useWindowDimensions().width);
  const card = useRef<View>(null);

  function open(): void {
    if (!wide) {
      // The second tap of a fast finger would open the page twice.
      if (navigation.isFocused()) router.push(SIDEBAR_HREF[to]);
    } else if (!card.current) showHub(to);
    else {
      card.current?.measureInWindow((x, y, width, height) =>
        showHub(to, width > 0 && height > 0 ? { x, y, width, height } : null),
      );
    }
  }

  return (
    <Pressable
      ref={card}
      role="button"
      aria-label={accessibilityLabel}
      onLayout={onLayout}
      onPress={open}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.85 } });
