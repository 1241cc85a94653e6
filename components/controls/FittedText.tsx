import { useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';
import { keepFitted } from '@/platform/fittedText';

/** One line, or as many as are asked for, drawn smaller where they would be cut, on phones and in browsers. */
export function FittedText({ minimumFontScale = 0.5, ...text }: TextProps) {
  const line = useRef<Text>(null);
  // After every drawing: the words or their look may be others.
  useLayoutEffect(() => keepFitted(line.current, minimumFontScale));
  return (
    <Text ref={line} numberOfLines={1} adjustsFontSizeToFit minimumFontScale={minimumFontScale} {...text} />
  );
}
