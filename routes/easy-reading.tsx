import { ComingScreen } from '@/components/start/ComingScreen';

export default function EasyReadingRoute() {
  return <ComingScreen title="access.title" />;
}
