import { ComingScreen } from '@/components/start/ComingScreen';

export default function OnboardingSubjectsRoute() {
  return <ComingScreen title="onboarding.title" />;
}
