import { useSyncExternalStore } from 'react';
import { UndoToast } from '@/components/controls/UndoToast';
import { t } from '@/i18n';
import { currentFlash, dismissFlash, subscribeFlash } from '@/lib/signup/landingFlash';
import { useSidebarLayout } from './useSidebarLayout';

const LANDING_TOAST_MS = 2500;

/** Says what was done on the screen that led here: "Password changed". */
export function LandingToast() {
  const pendingFlash = useSyncExternalStore(subscribeFlash, currentFlash, currentFlash);
  return (
    <UndoToast
      toast={pendingFlash && { id: pendingFlash.id, message: t(pendingFlash.key) }}
      durationMs={LANDING_TOAST_MS}
      onClose={dismissFlash}
      covered={useSidebarLayout().pad}
    />
  );
}
