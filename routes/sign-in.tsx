import { ComingScreen } from '@/components/start/ComingScreen';

export default function SignInRoute() {
  return <ComingScreen title="signin.title" />;
}
