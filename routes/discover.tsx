import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/discover/DiscoverScreen').then((m) => m.DiscoverScreen);

export default function DiscoverRoute() {
  return <LazyScreen load={load} />;
}
