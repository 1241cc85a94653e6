import { StyleSheet, Text } from 'react-native';
import type { ConnectorLook } from './useConnectorLook';

interface ConnectorTextProps extends Pick<ConnectorLook, 'c' | 'f'> {
  text: string;
}

/** The name of a section. */
export const DetailLabel = ({ text, first = false, c, f }: ConnectorTextProps & { first?: boolean }) => (
  <Text role="heading" style={[f(13, '600'), styles.label, first && styles.first, { color: c.label }]}>
    {text}
  </Text>
);

/** Small print under a card or a button. */
export const Explain = ({ text, color, c, f }: ConnectorTextProps & { color?: string }) => (
  <Text style={[f(12.5, '400', 18), styles.explain, { color: color ?? c.sub }]}>{text}</Text>
);

export const FooterLine = ({ text, color, c, f }: ConnectorTextProps & { color?: string }) => (
  <Text style={[f(13, '400', 19), styles.centred, { color: color ?? c.label }]}>{text}</Text>
);

const styles = StyleSheet.create({
  label: { marginTop: 26, marginBottom: 8 },
  first: { marginTop: 28 },
  explain: { marginTop: 8 },
  centred: { textAlign: 'center' },
});
