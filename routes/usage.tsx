import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/usage/UsageScreen').then((m) => m.UsageScreen);

export default function UsageRoute() {
  return <LazyScreen load={load} />;
}
