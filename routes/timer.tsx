import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/library/hub/pages').then((m) => m.HUB_PAGES.timer());

export default function TimerRoute() {
  return <LazyScreen load={load} />;
}
