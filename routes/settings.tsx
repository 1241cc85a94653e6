import { LazyScreen } from '@/components/start/LazyScreen';

const load = () => import('@/components/settings/SettingsScreen').then((m) => m.SettingsScreen);

export default function SettingsRoute() {
  return <LazyScreen load={load} />;
}
