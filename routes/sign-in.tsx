import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/account/SignIn').then((m) => m.SignIn);

export default function SignInRoute() {
  return <LazyScreen load={load} />;
}
