import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/password/ForgotPassword').then((m) => m.ForgotPassword);

export default function ForgotPasswordRoute() {
  return <LazyScreen load={load} />;
}
