import { StyleSheet, Text, type TextProps } from 'react-native';

interface ArtTextProps extends Pick<TextProps, 'children' | 'style'> {
  /** Shrinks a little before it is cut. */
  fit?: boolean;
}

/** Words within a picture: they keep their size, whatever the size of text on the phone. */
export const ArtText = ({ fit = false, style, children }: ArtTextProps) => (
  <Text
    allowFontScaling={false}
    numberOfLines={1}
    adjustsFontSizeToFit={fit}
    minimumFontScale={0.85}
    style={[styles.text, style]}
  >
    {children}
  </Text>
);

const styles = StyleSheet.create({ text: { fontSize: 13 } });
