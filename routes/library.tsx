import { ComingScreen } from '@/components/start/ComingScreen';

export default function LibraryRoute() {
  return <ComingScreen title="library.title" />;
}
