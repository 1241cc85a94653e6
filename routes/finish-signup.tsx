import { ComingScreen } from '@/components/start/ComingScreen';

export default function FinishSignupRoute() {
  return <ComingScreen title="auth.finish_title" />;
}
