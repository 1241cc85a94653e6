import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Glyph, type GlyphName } from '@/components/controls/Glyph';
import type { Capability, CapabilityIcon } from '@/lib/connectors/connectorWords';
import { SoftButton } from './ConnectorButtons';
import type { ConnectorLook } from './useConnectorLook';

type Look = Pick<ConnectorLook, 'c' | 'f'>;

interface CardProps extends Pick<ConnectorLook, 'c'> {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export const Card = ({ c, style, children }: CardProps) => (
  <View style={[styles.card, { backgroundColor: c.card }, style]}>{children}</View>
);

const CAPABILITY_GLYPHS = {
  chat: 'message-square',
  calendar: 'calendar',
  plus: 'plus',
  download: 'download',
  lock: 'lock',
  list: 'checklist',
  file: 'file-text',
  school: 'graduation-cap',
} as const satisfies Record<CapabilityIcon, GlyphName>;

/** What a connector can do, row by row. */
export const CapabilityCard = ({ items, c, f }: Look & { items: readonly Capability[] }) => (
  <Card c={c} style={styles.clipped}>
    {items.map(({ icon, title, body }, index) => (
      <View key={title}>
        {index > 0 && <View style={[styles.line, { backgroundColor: c.line }]} />}
        <View role="group" accessible aria-label={`${title}. ${body}`} style={styles.capability}>
          <View style={[styles.icon, { backgroundColor: c.accentSoft }]}>
            <Glyph name={CAPABILITY_GLYPHS[icon]} size={16} color={c.accent} />
          </View>
          <View style={styles.words}>
            <Text style={[f(15.5, '600'), { color: c.ink }]}>{title}</Text>
            <Text style={[f(14, '400', 19.5), { color: c.sub }]}>{body}</Text>
          </View>
        </View>
      </View>
    ))}
  </Card>
);

export interface StepsCardProps extends Look {
  intro?: string;
  steps: readonly string[];
  button?: { label: string; onPress: () => void; role: 'button' | 'link' };
}

/** What the student has to do, in order. */
export const StepsCard = ({ intro, steps, button, c, f }: StepsCardProps) => (
  <Card c={c} style={styles.steps}>
    {intro && <Text style={[f(14.5, '400', 21), { color: c.sub }]}>{intro}</Text>}
    {steps.map((step, index) => (
      <View key={step} style={styles.step}>
        <View style={[styles.number, { backgroundColor: c.button }]}>
          <Text allowFontScaling={false} style={styles.numberText}>
            {index + 1}
          </Text>
        </View>
        <Text style={[f(14.5, '400', 21), styles.words, { color: c.ink }]}>{step}</Text>
      </View>
    ))}
    {button && <SoftButton {...button} c={c} f={f} />}
  </Card>
);

const styles = StyleSheet.create({
  card: { borderRadius: 20 },
  clipped: { overflow: 'hidden' },
  line: { height: StyleSheet.hairlineWidth, marginLeft: 62 },
  capability: { flexDirection: 'row', gap: 14, paddingHorizontal: 16, paddingVertical: 13 },
  icon: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1 },
  steps: { padding: 16, gap: 14 },
  step: { flexDirection: 'row', gap: 12 },
  number: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  numberText: { fontSize: 12, fontWeight: '700', color: '#fff' },
});
