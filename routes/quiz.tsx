import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/study/quiz/QuizScreen').then((m) => m.QuizScreen);

export default function QuizRoute() {
  return <LazyScreen load={load} />;
}
