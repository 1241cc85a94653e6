import { ComingScreen } from '@/components/start/ComingScreen';

export default function DiscoverRoute() {
  return <ComingScreen title="discover.settings_row" />;
}
