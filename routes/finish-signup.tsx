import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/account/FinishSignup').then((m) => m.FinishSignup);

export default function FinishSignupRoute() {
  return <LazyScreen load={load} />;
}
