import { ComingScreen } from '@/components/start/ComingScreen';

export default function ConnectorsRoute() {
  return <ComingScreen title="connectors.title" />;
}
