import { ComingScreen } from '@/components/start/ComingScreen';

export default function WelcomeRoute() {
  return <ComingScreen title="welcome.hi" />;
}
