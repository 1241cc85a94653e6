import { useWindowDimensions } from 'react-native';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { isWide } from '@/lib/layout/layoutClass';
import { SidebarCard } from './SidebarCard';

/** The library's sidebar, on windows that have room for it. */
export function LibrarySidebar() {
  useLanguageUpdates();
  return isWide(useWindowDimensions().width) ? <SidebarCard /> : null;
}
