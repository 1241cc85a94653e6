import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/study/map/MapScreen').then((m) => m.MapScreen);

export default function MapRoute() {
  return <LazyScreen load={load} />;
}
