import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { isWithin, type PlotFrame, placeIn } from '@/lib/answer/figures/plotWindow';
import { pointLabelTex } from '@/lib/answer/formulas/expressionTex';
import { typesetInTurn } from '@/lib/answer/formulas/formulaTurns';
import type { TexLayout } from '@/lib/answer/formulas/texLayout';
import { MATH_SCALE } from '@/lib/answer/formulas/typesetTex';
import type { PlotPoint } from '@/lib/backend/answers';
import { MathSvg } from '../MathSvg';
import { useFormulaWork } from '../useFormulaWork';
import { useFigureTheme } from './useFigureTheme';

const EM = 12 * MATH_SCALE;
/** What the halo adds to a name's width and height, in em. */
const HALO = 0.2;
/** Between a point and its name, across and up. */
const GAP = 4.5;

/** Right of the point and above it, or wherever else the figure has room. */
function seatFor([x, y]: PlotPoint, { width, ascent, depth }: TexLayout, figureWidth: number) {
  const boxWidth = (width + HALO) * EM;
  const boxHeight = (ascent + depth + HALO) * EM;
  const fitsRight = x + GAP + boxWidth <= figureWidth;
  const fitsAbove = y - GAP - boxHeight >= 0;
  return { left: fitsRight ? x + GAP : x - GAP - boxWidth, top: fitsAbove ? y - GAP - boxHeight : y + GAP };
}

interface PointNameProps {
  frame: PlotFrame;
  at: PlotPoint;
  name: string;
}

/** The name beside a point, for points that can be seen. */
export function PointName({ frame, at, name }: PointNameProps) {
  const theme = useFigureTheme();
  const work = useCallback(() => typesetInTurn(pointLabelTex(name), false), [name]);
  const layout = useFormulaWork(work)?.result;
  const place = placeIn(frame, at);
  if (!layout || !isWithin(frame, place)) return null;
  return (
    <View style={[styles.name, seatFor(place, layout, frame.W)]}>
      <MathSvg layout={layout} em={EM} color={theme.TEXT_PRIMARY} halo={theme.HEADER_FADE_SOLID} />
    </View>
  );
}

const styles = StyleSheet.create({ name: { position: 'absolute', pointerEvents: 'none' } });
