import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/welcome/Welcome').then((m) => m.Welcome);

export default function WelcomeRoute() {
  return <LazyScreen load={load} />;
}
