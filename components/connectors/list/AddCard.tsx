import { Pressable, StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n';
import { type AddRow, addActionWord } from '@/lib/connectors/connectorRows';
import { connectorName, connectorSub } from '@/lib/connectors/connectorWords';
import { ConnectorTile } from '../page/ConnectorTile';
import type { ConnectorLook } from '../page/useConnectorLook';

interface AddCardProps extends Pick<ConnectorLook, 'c' | 'f'> {
  row: AddRow;
  /** It isn't known yet what the phone allows. */
  waiting: boolean;
  onOpen: () => void;
  onAct: () => void;
}

/** What keeps a connector from working, or null. */
function fault({ id, action }: AddRow): string | null {
  if (action === 'settings') return t('connectors.status_off');
  if (action !== 'reconnect') return null;
  return t(id === 'notion' ? 'notion.status_reconnect' : 'google.status_reconnect');
}

/** A connector that waits to be connected. */
export function AddCard({ row, waiting, onOpen, onAct, c, f }: AddCardProps) {
  const name = connectorName(row.id);
  const sub = connectorSub(row.id);
  const wrong = fault(row);
  const word = addActionWord(row.action);
  return (
    <View style={[styles.card, { backgroundColor: c.card }]}>
      <Pressable
        role="button"
        aria-label={`${name}, ${sub}`}
        onPress={onOpen}
        style={({ pressed }) => [styles.about, pressed && styles.pressed]}
      >
        <ConnectorTile id={row.id} size={44} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={[f(15.5, '600'), { color: c.ink }]}>
            {name}
          </Text>
          <Text
            numberOfLines={3}
            style={[f(13, '400', 17.5), styles.status, { color: wrong ? c.amberInk : c.sub }]}
          >
            {wrong ?? sub}
          </Text>
        </View>
      </Pressable>
      {row.action === 'update' ? (
        <Text style={[f(13, '600'), styles.word, { color: c.faint }]}>{word}</Text>
      ) : (
        <Pressable
          role="button"
          aria-label={`${word} ${name}`}
          aria-disabled={waiting}
          disabled={waiting}
          hitSlop={8}
          onPress={onAct}
          style={({ pressed }) => [
            styles.action,
            { backgroundColor: c.button },
            (pressed || waiting) && styles.pressed,
          ]}
        >
          <Text style={[f(14.5, '600'), styles.white]}>{word}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', paddingRight: 14, borderRadius: 20 },
  about: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14, padding: 14 },
  pressed: { opacity: 0.7 },
  words: { flex: 1 },
  status: { marginTop: 3 },
  word: { flexShrink: 1 },
  action: { minHeight: 34, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 17 },
  white: { color: '#fff' },
});
