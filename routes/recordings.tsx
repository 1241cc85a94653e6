import { ComingScreen } from '@/components/start/ComingScreen';

export default function RecordingsRoute() {
  return <ComingScreen title="recs.title" />;
}
