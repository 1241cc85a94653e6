import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/settings/EasyReadingScreen').then((m) => m.EasyReadingScreen);

export default function EasyReadingRoute() {
  return <LazyScreen load={load} />;
}
