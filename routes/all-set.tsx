import { ComingScreen } from '@/components/start/ComingScreen';

export default function AllSetRoute() {
  return <ComingScreen title="allset.title" />;
}
