import { StyleSheet, View } from 'react-native';
import type { ConnectorId } from '@/lib/connectors/connectorIds';
import { ConnectorTile } from '../page/ConnectorTile';
import type { ConnectorLook } from '../page/useConnectorLook';

interface StackedTileProps extends Pick<ConnectorLook, 'c'> {
  id: ConnectorId;
  dim: boolean;
}

/** One of several tiles that overlap like cards in a hand. */
export const StackedTile = ({ id, dim, c }: StackedTileProps) => (
  <View style={[styles.ring, { backgroundColor: c.card }]}>
    <View style={dim && styles.dim}>
      <ConnectorTile id={id} size={38} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  ring: { padding: 3, marginRight: -11, borderRadius: 13.64 },
  dim: { opacity: 0.5 },
});
