import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/study/cards/CardsViewer').then((m) => m.CardsViewer);

export default function CardsRoute() {
  return <LazyScreen load={load} />;
}
