import { ComingScreen } from '@/components/start/ComingScreen';

export default function ForgotPasswordRoute() {
  return <ComingScreen title="reset.title" />;
}
