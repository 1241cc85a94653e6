import { ComingScreen } from '@/components/start/ComingScreen';

export default function StudyRoute() {
  return <ComingScreen title="chat.study" />;
}
