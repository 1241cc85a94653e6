import { ComingScreen } from '@/components/start/ComingScreen';

export default function TranscriptRoute() {
  return <ComingScreen title="tx.transcript" />;
}
