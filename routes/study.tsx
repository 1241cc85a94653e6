import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/recording/study/Study').then((m) => m.Study);

export default function StudyRoute() {
  return <LazyScreen load={load} />;
}
