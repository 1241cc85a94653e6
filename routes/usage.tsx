import { ComingScreen } from '@/components/start/ComingScreen';

export default function UsageRoute() {
  return <ComingScreen title="settings.usage" />;
}
