import { ComingScreen } from '@/components/start/ComingScreen';

export default function ChatRoute() {
  return <ComingScreen title="chat.study" />;
}
