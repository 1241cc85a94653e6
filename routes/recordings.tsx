import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/library/hub/pages').then((m) => m.HUB_PAGES.recordings());

export default function RecordingsRoute() {
  return <LazyScreen load={load} />;
}
