import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/welcome/AllSet').then((m) => m.AllSet);

export default function AllSetRoute() {
  return <LazyScreen load={load} />;
}
