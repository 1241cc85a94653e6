import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { links } from '@/platform/links';

interface InlineLinkProps {
  address: string;
  style: StyleProp<TextStyle>;
  hint?: string;
  children: ReactNode;
}

/** For browsers, whose texts a keyboard passes by. */
const REACHED_BY_KEYS: object = { tabIndex: 0 };

/** Words within a text that open a page outside the app. */
export const InlineLink = ({ address, style, hint, children }: InlineLinkProps) => (
  <Text
    style={style}
    role="link"
    accessibilityHint={hint}
    {...REACHED_BY_KEYS}
    // An address that no app opens is no fault of the student's: nothing happens.
    onPress={() => void links.open(address).catch(() => {})}
  >
    {children}
  </Text>
);
