import { MATH_TOKEN } from './mathMarkdown';
import { inlineMathPlan } from './mathText';
import { inlineMathDrop, inlineMathLineHeight, type LineMetrics } from './proseMetrics';
import type { TexLayout } from './texLayout';
import { inkBox, MATH_SCALE, typesetTex, typesetterLoaded } from './typesetTex';

/** The part of the chat column's width that formulas may not use: a message's insets. */
export const BUBBLE_INSET = 72;

/** The widest that a formula may be drawn in a column. None is squeezed into less than 80 points. */
export const mathRoom = (columnWidth: number, inset = BUBBLE_INSET): number =>
  Math.max(80, columnWidth - inset);

/** The line height that a text needs to hold its formulas; its own when none of them is typeset. */
export function lineHeightForInlineMaths(sources: readonly string[], metrics: LineMetrics): number {
  const em = metrics.fontSize * MATH_SCALE;
  let ascent = 0;
  let depth = 0;
  for (const source of sources) {
    const layout = inlineMathPlan(source).kind === 'typeset' ? typesetTex(source, false) : undefined;
    if (!layout) continue;
    const ink = inkBox(layout);
    ascent = Math.max(ascent, ink.ascent * em);
    depth = Math.max(depth, ink.depth * em);
  }
  return ascent + depth > 0 ? inlineMathLineHeight(ascent, depth, metrics) : metrics.lineHeight;
}

/** What these rules read of a node of the parsed markdown. */
export interface MarkdownNode {
  /** "textgroup" holds the inline content of one paragraph, heading or cell. */
  type: string;
  content?: string;
  children?: readonly MarkdownNode[];
}

function formulasWithin(node: MarkdownNode): string[] {
  const own = node.type === MATH_TOKEN ? [node.content ?? ''] : [];
  return [...own, ...(node.children ?? []).flatMap(formulasWithin)];
}

/** The line heights worked out before. They go with the tree that they belong to. */
const groupLines = new WeakMap<MarkdownNode, number>();

/** The line height that a whole paragraph takes for its formulas, or none when its own will do. Nearest parent first. */
export function paragraphLine(
  parents: readonly MarkdownNode[],
  style: { fontSize?: unknown; lineHeight?: unknown },
): number | undefined {
  const { fontSize, lineHeight } = style;
  const group = parents.find((parent) => parent.type === 'textgroup');
  if (typeof fontSize !== 'number' || typeof lineHeight !== 'number' || !group) return undefined;
  let line = groupLines.get(group);
  if (line === undefined) {
    line = lineHeightForInlineMaths(formulasWithin(group), { fontSize, lineHeight });
    // Before the typesetter has arrived no formula has a height.
    if (typesetterLoaded.get()) groupLines.set(group, line);
  }
  return line > lineHeight ? line : undefined;
}

/** How a formula is drawn within a line, in points. */
export interface InlineMathPlacement {
  em: number;
  width: number;
  height: number;
  /** How far the box moves down to stand on the text's baseline. */
  drop: number;
}

/** A formula wider than its room shrinks until it fits; none grows. */
export function placeInlineMath(
  layout: TexLayout,
  metrics: LineMetrics,
  fontScale: number,
  room: number,
): InlineMathPlacement {
  const ink = inkBox(layout);
  const em = Math.min(metrics.fontSize * fontScale * MATH_SCALE, room / ink.width);
  const height = (ink.ascent + ink.depth) * em;
  return {
    em,
    width: ink.width * em,
    height,
    drop: inlineMathDrop(height, ink.depth * em, fontScale, metrics),
  };
}
