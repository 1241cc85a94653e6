import { StyleSheet, View } from 'react-native';
import { useStore } from '@/components/controls/useStore';
import { t } from '@/i18n';
import { getNotionPages, type NotionPage } from '@/lib/backend/notion';
import { notionRowState } from '@/lib/connectors/connectorRows';
import { capabilities, connectorName, disconnectNote } from '@/lib/connectors/connectorWords';
import { leaveNotion, runNotionConnect } from '@/lib/connectors/online/connectOnline';
import type { NotionStatus } from '@/lib/connectors/online/notionReplies';
import { notionStore } from '@/lib/connectors/online/notionStore';
import { notionErrorWords } from '@/lib/connectors/online/onlineWords';
import { showAlert } from '@/lib/controls/dialogs';
import { askDisconnect } from '../page/askDisconnect';
import { DisconnectLink, SoftButton } from '../page/ConnectorButtons';
import { CapabilityCard, Card } from '../page/ConnectorCards';
import { ConnectorPage } from '../page/ConnectorPage';
import { DetailLabel, Explain } from '../page/ConnectorTexts';
import { ConnectFooter, ListSpinner, OnlineHero } from '../page/OnlineParts';
import { Unreached } from '../page/Unreached';
import { type ConnectorLook, useConnectorLook } from '../page/useConnectorLook';
import { useOneAtATime } from '../page/useOneAtATime';
import { type ServiceList, useServiceList } from '../page/useServiceList';
import { NotionPageName } from './NotionPageName';

const PAGES = {
  store: notionStore,
  isConnected: (status: NotionStatus | null) => notionRowState(status) === 'connected',
  ask: getNotionPages,
  lostCode: 'notion_reconnect',
};

export function NotionConnectorPage({
  insetsTop,
  insetsBottom,
}: {
  insetsTop: number;
  insetsBottom: number;
}) {
  const look = useConnectorLook();
  const { c, f } = look;
  const name = connectorName('notion');
  const status = useStore(notionStore);
  const unreached = useStore(notionStore.unreached);
  const state = notionRowState(status);
  const pages = useServiceList(PAGES);

  const [busy, connect] = useOneAtATime(async (sameAccount) => {
    const outcome = await runNotionConnect().catch(() => 'failed' as const);
    if (!sameAccount()) return;
    if (outcome === 'denied') showAlert(name, t('notion.denied'));
    if (outcome === 'failed') showAlert(name, t('notion.connect_failed'));
    if (outcome === 'connected') {
      pages.show(null);
      await pages.read();
    }
    void notionStore.refresh();
  });

  const [leaving, leave] = useOneAtATime(async () => {
    if (await leaveNotion()) pages.show(null);
    else showAlert(name, notionErrorWords());
  });

  const lost = state === 'reconnect';
  const footer = (lost || state === 'connect') && (
    <ConnectFooter
      line={t(lost ? 'notion.reconnect_line' : 'notion.connect_line')}
      warns={lost}
      button={t(lost ? 'notion.reconnect' : 'notion.connect')}
      busy={busy}
      onPress={connect}
      c={c}
      f={f}
    />
  );

  return (
    <ConnectorPage insetsTop={insetsTop} insetsBottom={insetsBottom} footer={footer} c={c} f={f}>
      <OnlineHero
        id="notion"
        state={state}
        joinTitle={t('notion.connect')}
        account={status?.workspace_name ?? t('notion.status_connected_plain')}
        lost={t('notion.status_reconnect')}
        look={look}
      />
      {unreached && <Unreached ask={notionStore.refresh} c={c} f={f} />}
      <DetailLabel first text={t('connectors.can_do')} c={c} f={f} />
      <CapabilityCard items={capabilities('notion')} c={c} f={f} />
      {status?.enabled === false && <Explain text={t('notion.off_line')} c={c} f={f} />}
      {state === 'connected' && (
        <>
          <DetailLabel text={t('notion.shared')} c={c} f={f} />
          <SharedPages list={pages} c={c} f={f} />
          <View style={styles.change}>
            <SoftButton label={t('notion.change_pages')} busy={busy} onPress={connect} c={c} f={f} />
          </View>
          <Explain text={t('notion.explain')} c={c} f={f} />
        </>
      )}
      {(lost || state === 'connected') && (
        <DisconnectLink
          name={name}
          note={disconnectNote('notion')}
          busy={leaving}
          onPress={() => askDisconnect(name, t('notion.disconnect_body'), leave)}
          c={c}
          f={f}
        />
      )}
    </ConnectorPage>
  );
}

interface SharedPagesProps extends Pick<ConnectorLook, 'c' | 'f'> {
  list: ServiceList<NotionPage>;
}

function SharedPages({ list, c, f }: SharedPagesProps) {
  const { rows: pages, failed, read } = list;
  if (failed) return <Unreached inSection text={t('notion.pages_failed')} ask={read} c={c} f={f} />;
  if (!pages) return <ListSpinner c={c} />;
  if (pages.length === 0) return <Explain text={t('notion.pages_none')} c={c} f={f} />;
  return (
    <Card c={c} style={styles.card}>
      {pages.map((page, place) => (
        <View key={page.id}>
          {place > 0 && <View style={[styles.line, { backgroundColor: c.line }]} />}
          <View style={styles.row}>
            <NotionPageName page={page} style={[f(15, '600'), { color: c.ink }]} />
          </View>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  change: { marginTop: 12 },
  card: { overflow: 'hidden' },
  line: { height: StyleSheet.hairlineWidth, marginLeft: 48 },
  row: { minHeight: 52, justifyContent: 'center', paddingHorizontal: 16, paddingVertical: 8 },
});
