import { ComingScreen } from '@/components/start/ComingScreen';

export default function MapRoute() {
  return <ComingScreen title="map.chip" />;
}
