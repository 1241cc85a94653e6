import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => {
  // Answers want it from their first formula on, and ask for it again if this didn't work.
  import('@/lib/answer/formulas/typesetTex').then((m) => m.loadTypesetter()).catch(() => {});
  return import('@/components/chat/Chat').then((m) => m.Chat);
};

export default function ChatRoute() {
  return <LazyScreen load={load} />;
}
