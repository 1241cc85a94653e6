import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/connectors/ConnectorScreen').then((m) => m.ConnectorScreen);

export default function ConnectorRoute() {
  return <LazyScreen load={load} />;
}
