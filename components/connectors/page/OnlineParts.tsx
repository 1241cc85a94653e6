import { StyleSheet } from 'react-native';
import { Spinner } from '@/components/controls/Spinner';
import type { ConnectorId } from '@/lib/connectors/connectorIds';
import type { ConnectorRowState } from '@/lib/connectors/connectorRows';
import { connectorName, connectorPitch } from '@/lib/connectors/connectorWords';
import { BigButton } from './ConnectorButtons';
import { ConnectedHero, JoinHero } from './ConnectorHeroes';
import { FooterLine } from './ConnectorTexts';
import type { ConnectorLook } from './useConnectorLook';

// What the pages of Google's services and of Notion have in common.

export type OnlineState = Extract<ConnectorRowState, 'connected' | 'reconnect' | 'connect' | 'soon'>;

interface OnlineHeroProps {
  id: Exclude<ConnectorId, 'share' | 'goodnotes'>;
  state: OnlineState;
  /** Above the pitch, while it isn't connected. */
  joinTitle: string;
  /** Whose account it is. */
  account: string;
  /** Says that the connection is gone. */
  lost: string;
  look: ConnectorLook;
}

export function OnlineHero({ id, state, joinTitle, account, lost, look }: OnlineHeroProps) {
  if (state === 'connect' || state === 'soon') {
    return <JoinHero id={id} title={joinTitle} pitch={connectorPitch(id)} {...look} />;
  }
  const connected = state === 'connected';
  const chip = connected
    ? ({ text: account, tone: 'green' } as const)
    : ({ text: lost, tone: 'amber' } as const);
  return (
    <ConnectedHero id={id} name={connectorName(id)} chip={chip} check={connected} c={look.c} f={look.f} />
  );
}

interface ConnectFooterProps extends Pick<ConnectorLook, 'c' | 'f'> {
  line: string;
  /** The line warns. */
  warns: boolean;
  button: string;
  busy: boolean;
  onPress: () => void;
}

export const ConnectFooter = ({ line, warns, button, busy, onPress, c, f }: ConnectFooterProps) => (
  <>
    <FooterLine text={line} color={warns ? c.amberInk : undefined} c={c} f={f} />
    <BigButton label={button} busy={busy} onPress={onPress} c={c} f={f} />
  </>
);

export const ListSpinner = ({ c }: Pick<ConnectorLook, 'c'>) => (
  <Spinner color={c.accent} style={styles.spinner} />
);

const styles = StyleSheet.create({ spinner: { marginVertical: 16 } });
