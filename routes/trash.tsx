import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/library/trash/TrashScreen').then((m) => m.TrashScreen);

export default function TrashRoute() {
  return <LazyScreen load={load} />;
}
