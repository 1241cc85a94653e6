import { StyleSheet, Text } from 'react-native';
import { t } from '@/i18n';
import { SoftButton } from './ConnectorButtons';
import { Card } from './ConnectorCards';
import type { ConnectorLook } from './useConnectorLook';
import { useOneAtATime } from './useOneAtATime';

interface UnreachedProps extends Pick<ConnectorLook, 'c' | 'f'> {
  ask: () => Promise<unknown>;
}

/** Stands where the page would tell what is connected, when nobody knows. */
export function Unreached({ ask, c, f }: UnreachedProps) {
  const [busy, again] = useOneAtATime(async () => void (await ask()));
  return (
    <Card c={c} style={styles.card}>
      <Text accessibilityLiveRegion="polite" style={[f(14, '400', 20.5), { color: c.amberInk }]}>
        {t('chat.unreachable')}
      </Text>
      <SoftButton label={t('common.try_again')} busy={busy} onPress={again} c={c} f={f} />
    </Card>
  );
}

const styles = StyleSheet.create({ card: { marginTop: 18, padding: 18, gap: 14 } });
