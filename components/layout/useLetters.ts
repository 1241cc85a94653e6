import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { type Letters, lettersAt } from '@/lib/controls/letters';

/** For what stands among letters, or is measured in their lines, but isn't drawn by a text. */
export function useLetters(): Letters {
  const { fontScale } = useWindowDimensions();
  return useMemo(() => lettersAt(fontScale), [fontScale]);
}
