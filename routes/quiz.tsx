import { ComingScreen } from '@/components/start/ComingScreen';

export default function QuizRoute() {
  return <ComingScreen title="notebook.create_quiz" />;
}
