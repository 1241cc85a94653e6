import { ComingScreen } from '@/components/start/ComingScreen';

export default function TrashRoute() {
  return <ComingScreen title="trash.title" />;
}
