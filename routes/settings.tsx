import { ComingScreen } from '@/components/start/ComingScreen';

export default function SettingsRoute() {
  return <ComingScreen title="settings.title" />;
}
