import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/notebook/ResourceReader').then((m) => m.ResourceReader);

export default function ResourceRoute() {
  return <LazyScreen load={load} />;
}
