import { ComingScreen } from '@/components/start/ComingScreen';

export default function ManageSubjectsRoute() {
  return <ComingScreen title="settings.subjects" />;
}
