import { ComingScreen } from '@/components/start/ComingScreen';

export default function ScheduleRoute() {
  return <ComingScreen title="schedule.title" />;
}
