import { memo, useMemo } from 'react';
import { View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { PLOT_MIN_H, type PlotModel, plotFrame } from '@/lib/answer/plotWindow';
import { CurveLines } from './CurveLines';
import { figureStyles } from './figureStyles';
import { plotAxes } from './plotAxes';
import { useFigureTheme } from './useFigureTheme';
import { useFigureWidth } from './useFigureWidth';

/** The curves of one or several functions. */
export const PlotFigure = memo(function PlotFigure({ model }: { model: PlotModel }) {
  const theme = useFigureTheme();
  const [W, measure] = useFigureWidth();
  const frame = useMemo(() => plotFrame(model, W), [model, W]);
  const axes = useMemo(() => {
    const paths = model.curves.flatMap((curve) => curve.segments);
    return frame && plotAxes(frame, paths, theme);
  }, [frame, model, theme]);
  return (
    <View
      // Its caption or its legend says what it shows; the numbers at its axes would only confuse.
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[figureStyles.narrow, W === 0 && { height: PLOT_MIN_H }]}
      onLayout={measure}
    >
      {frame && (
        <Svg width={frame.W} height={frame.H}>
          <Rect width={frame.W} height={frame.H} fill={theme.CHAT_BG} />
          {axes?.under}
          {model.curves.map(({ segments }, place) => (
            <CurveLines key={String(place)} frame={frame} paths={segments} style={place} />
          ))}
          {axes?.over}
        </Svg>
      )}
    </View>
  );
});
