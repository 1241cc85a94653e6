import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/library/hub/pages').then((m) => m.HUB_PAGES.schedule());

export default function ScheduleRoute() {
  return <LazyScreen load={load} />;
}
