import { StyleSheet, Text, type TextProps } from 'react-native';

interface ArtTextProps extends Pick<TextProps, 'children' | 'style'> {
  /** Shrinks a little before it is cut. */
  fit?: boolean;
}

/** Words within a picture: they keep their size, whatever the size of text on the phone. */
export function ArtText({ fit = false, style, children }: ArtTextProps) {
  const { fontSize = 13 } = StyleSheet.flatten([styles.text, style]);
  return (
    <Text
      allowFontScaling={false}
      numberOfLines={1}
      adjustsFontSizeToFit={fit}
      minimumFontScale={0.85}
      style={[styles.text, { lineHeight: Math.ceil(1.3 * fontSize) }, style]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ text: { fontSize: 13 } });
