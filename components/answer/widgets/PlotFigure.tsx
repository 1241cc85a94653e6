import { memo, useMemo } from 'react';
import { type PlotModel, plotFrame } from '@/lib/answer/figures/plotWindow';
import { CurveLines } from './CurveLines';
import { FigureCanvas } from './FigureCanvas';
import { useFigureWidth } from './useFigureWidth';

/** The curves of one or several functions. */
export const PlotFigure = memo(function PlotFigure({ model }: { model: PlotModel }) {
  const [W, measure] = useFigureWidth();
  const frame = useMemo(() => plotFrame(model, W), [model, W]);
  const paths = useMemo(() => model.curves.flatMap((curve) => curve.segments), [model]);
  return (
    <FigureCanvas width={W} onLayout={measure} frame={frame} paths={paths}>
      {frame &&
        model.curves.map(({ segments }, place) => (
          <CurveLines key={String(place)} frame={frame} paths={segments} style={place} />
        ))}
    </FigureCanvas>
  );
});
