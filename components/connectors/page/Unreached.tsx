import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { SoftButton } from './ConnectorButtons';
import { Explain } from './ConnectorTexts';
import type { ConnectorLook } from './useConnectorLook';
import { useOneAtATime } from './useOneAtATime';

interface UnreachedProps extends Pick<ConnectorLook, 'c' | 'f'> {
  ask: () => Promise<unknown>;
}

/** Stands where the page would tell what is connected, when nobody knows. */
export function Unreached({ ask, c, f }: UnreachedProps) {
  const [busy, again] = useOneAtATime(async () => void (await ask()));
  return (
    <View accessibilityLiveRegion="polite" style={styles.all}>
      <Explain text={t('chat.unreachable')} color={c.amberInk} c={c} f={f} />
      <SoftButton label={t('common.try_again')} busy={busy} onPress={again} c={c} f={f} />
    </View>
  );
}

const styles = StyleSheet.create({ all: { gap: 12 } });
