import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/AllSet').then((m) => m.AllSet);

export default function AllSetRoute() {
  return <LazyScreen load={load} />;
}
