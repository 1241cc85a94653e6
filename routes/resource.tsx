import { ComingScreen } from '@/components/start/ComingScreen';

export default function ResourceRoute() {
  return <ComingScreen title="notebook.kind_note" />;
}
