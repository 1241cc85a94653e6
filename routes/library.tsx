import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/library/Library').then((m) => m.Library);

export default function LibraryRoute() {
  return <LazyScreen load={load} />;
}
