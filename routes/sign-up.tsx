import { ComingScreen } from '@/components/start/ComingScreen';

export default function SignUpRoute() {
  return <ComingScreen title="auth.create_title" />;
}
