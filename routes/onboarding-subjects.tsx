import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/signup/welcome/OnboardingSubjects').then((m) => m.OnboardingSubjects);

export default function OnboardingSubjectsRoute() {
  return <LazyScreen load={load} />;
}
