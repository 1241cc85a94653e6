import { ComingScreen } from '@/components/start/ComingScreen';

export default function ConnectorRoute() {
  return <ComingScreen title="connectors.title" />;
}
