import { LazyScreen } from '@/components/start/LazyScreen';

const load = () =>
  import('@/components/library/subjects/ManageSubjectsScreen').then((m) => m.ManageSubjectsScreen);

export default function ManageSubjectsRoute() {
  return <LazyScreen load={load} />;
}
