import { StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import { SoftButton } from '../page/ConnectorButtons';
import { Card } from '../page/ConnectorCards';
import { shareWithSchool } from '../page/shareWithSchool';
import type { ConnectorLook } from '../page/useConnectorLook';

/** What to do when a school doesn't let the app in. */
export const SchoolBlockCard = ({ c, f }: Pick<ConnectorLook, 'c' | 'f'>) => (
  <Card c={c} style={styles.card}>
    <Text style={[f(15.5, '700'), { color: c.amberInk }]}>{t('classroom.blocked_title')}</Text>
    <Text style={[f(14, '400', 20), { color: c.sub }]}>{t('classroom.blocked')}</Text>
    <SoftButton
      label={t('classroom.share_admin')}
      icon={<Glyph name="share-2" size={16} color={c.accent} />}
      onPress={shareWithSchool}
      c={c}
      f={f}
    />
  </Card>
);

const styles = StyleSheet.create({ card: { gap: 10, marginTop: 22, padding: 16 } });
