import { useMemo } from 'react';
import { Path } from 'react-native-svg';
import { useTheme } from '@/components/theme/ThemeProvider';
import { curveStyle } from '@/lib/answer/figures/curveStyles';
import { type PlotFrame, visibleLines } from '@/lib/answer/figures/plotWindow';
import type { PlotPath } from '@/lib/backend/answers';

/** Places in a figure as path data. A hundredth of a point is finer than any screen. */
export const pathData = (line: PlotPath): string =>
  line.map(([x, y], place) => `${place === 0 ? 'M' : 'L'}${x.toFixed(2)} ${y.toFixed(2)}`).join('');

interface CurveLinesProps {
  frame: PlotFrame;
  paths: readonly PlotPath[];
  style: number;
}

/** A curve, as far as it can be seen. */
export function CurveLines({ frame, paths, style }: CurveLinesProps) {
  const { theme } = useTheme();
  const { ink, dash } = curveStyle(style);
  const data = useMemo(
    () => paths.flatMap((path) => visibleLines(frame, path).map(pathData)).join(''),
    [frame, paths],
  );
  if (!data) return null;
  return (
    <Path
      d={data}
      fill="none"
      stroke={theme[ink]}
      strokeWidth={2}
      strokeDasharray={dash}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  );
}
