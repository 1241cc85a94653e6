import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/connectors/list/ConnectorsScreen').then((m) => m.ConnectorsScreen);

export default function ConnectorsRoute() {
  return <LazyScreen load={load} />;
}
