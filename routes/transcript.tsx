import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/recording/transcript/TranscriptPage').then((m) => m.TranscriptPage);

export default function TranscriptRoute() {
  return <LazyScreen load={load} />;
}
