import { useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type PanelMotion, useColumnMotion } from './panelMotion';
import { useSheetMotion } from './useSheetMotion';
import type { WideChat } from './useWideChat';

/** The topics come as a sheet on a phone, and as a column on a wide window. */
export function useTopicsMotion(wide: WideChat): PanelMotion {
  const { width, height } = useWindowDimensions();
  const sheet = useSheetMotion(width, height, useSafeAreaInsets().top);
  const column = useColumnMotion(wide);
  const docked = wide.columns !== 'phone';
  const { open, closePanel } = sheet;
  useEffect(() => {
    if (docked && open) closePanel();
  }, [docked, open, closePanel]);
  return docked ? column : sheet;
}
