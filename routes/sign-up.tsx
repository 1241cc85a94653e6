import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/account/SignUp').then((m) => m.SignUp);

export default function SignUpRoute() {
  return <LazyScreen load={load} />;
}
