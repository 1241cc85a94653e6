import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/connectors/ConnectorsScreen').then((m) => m.ConnectorsScreen);

export default function ConnectorsRoute() {
  return <LazyScreen load={load} />;
}
