import { ComingScreen } from '@/components/start/ComingScreen';

export default function TimerRoute() {
  return <ComingScreen title="timer.card_title" />;
}
