import { t } from '@/i18n';
import type { PlotScene, SceneObject } from '@/lib/backend/answers';
import {
  exprTex,
  formatExpression,
  holdsRelation,
  plotTex,
  relationTex,
  withoutFunctionHead,
} from '../formulas/expressionTex';

const partsOf = (body: string): string[] => body.split(';').map((part) => part.trim());

/** Parts that are named by a word, not by a formula. */
const NAMED_PART = /^\s*(polygon|segment|window)\b/i;

/** Whether a graph's body describes a scene of points, regions and relations, not only functions of x. */
export const isSceneBody = (body: string): boolean =>
  partsOf(body).some((part) => {
    const expression = withoutFunctionHead(part);
    return NAMED_PART.test(part) || holdsRelation(expression) || /^\([^,]*,/.test(expression);
  });

/** A scene's place in its figure: points per unit, and the part of the plane that the figure shows. */
export interface SceneFit {
  /** The figure's height in points. */
  H: number;
  /** Points per unit, on both axes, so that a circle is round. */
  scale: number;
  xMin: number;
  xMax: number;
  yMin: number;
  yMax: number;
}

/** Fits a view into a figure that is W wide and never taller than that. None for a view without width or height. */
export function fitScene(view: PlotScene['view'], W: number, leastHeight: number): SceneFit | undefined {
  const [x0, x1] = view.x;
  const [y0, y1] = view.y;
  const w = x1 - x0;
  const h = y1 - y0;
  if (!(w > 0 && h > 0 && W > 0 && Number.isFinite(w + h))) return undefined;
  const scale = Math.min(W / w, W / h);
  const H = Math.min(Math.max(h * scale, leastHeight), W);
  const x = (x0 + x1) / 2;
  const y = (y0 + y1) / 2;
  const across = W / scale / 2;
  const up = H / scale / 2;
  return { H, scale, xMin: x - across, xMax: x + across, yMin: y - up, yMax: y + up };
}

/** The formula beside an object's line style in the legend, or none for an object without one. */
export function legendTex({ kind, source, xy }: SceneObject): string | undefined {
  if (kind === 'function') return plotTex(source);
  if (kind === 'equation' || kind === 'region') return relationTex(source);
  if (kind !== 'parametric' || !xy) return undefined;
  const [x, y] = xy.map(exprTex);
  return x && y ? `x = ${x},\\; y = ${y}` : undefined;
}

export const legendObjects = (scene: PlotScene): SceneObject[] =>
  scene.objects.filter((object) => object.kind !== 'point' && legendTex(object) !== undefined);

const PART_WORDS = {
  polygon: 'plot.part.polygon',
  segment: 'plot.part.segment',
  window: 'plot.part.window',
} as const;

const POINT = /^\s*([A-Za-z](?:_?\d{1,2})?'{0,2})\s*=\s*\(/;

/** Names a part that couldn't be drawn, in words or by its formula. */
export function failedPart(source: string): { words: string } | { tex: string } {
  const named = NAMED_PART.exec(source)?.[1]?.toLowerCase() as keyof typeof PART_WORDS | undefined;
  if (named) return { words: t(PART_WORDS[named]) };
  const point = POINT.exec(source)?.[1];
  // y = (x + 1)^2 begins like a point named y.
  if (point && !plotTex(source)) return { words: t('plot.part.point_named', { name: point }) };
  if (source.trimStart().startsWith('(')) {
    return { words: t(source.includes('t') ? 'plot.part.curve' : 'plot.part.point') };
  }
  const tex = holdsRelation(source) ? relationTex(source) : plotTex(source);
  return tex ? { tex } : { words: t('plot.part.one') };
}

/** A scene's parts as a person would type them, without those that only words describe. */
export const sceneClipboardText = (body: string): string =>
  partsOf(body)
    .filter((part) => part && !NAMED_PART.test(part))
    .map(formatExpression)
    .join('; ');
