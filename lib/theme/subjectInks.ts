import {
  between,
  type Colour,
  contrastRatio,
  luminance,
  over,
  parse,
  type Rgb,
  readableOn,
  toHex,
} from './colourMaths';
import { darkTheme, lightTheme } from './palettes';
import type { Scheme } from './scheme';
import { folderTone, type GradientPair } from './subjectGradients';

/** Ink of the names, sub-lines and glyphs that stand on a subject's gradient. */
export const CARD_INK = '#FFFFFF';

/** Keeps white text readable on the palest gradients. */
export const CARD_TEXT_SHADOW = {
  textShadowColor: 'rgba(0,0,0,0.22)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 2.5,
} as const;

/** The stretches of a card's gradient, from 0 to 1, that lie under its name and under its sub-line. */
export const CARD_NAME_SPAN = [0.18, 0.97] as const;
export const CARD_SUB_SPAN = [0.28, 0.78] as const;

/** The lowest contrast of an ink anywhere on a stretch of a gradient. */
export function worstOnGradient(
  ink: string,
  [from, to]: GradientPair,
  [start, end]: readonly [number, number],
  overlay = 'transparent',
): number {
  const first = parse(from);
  const last = parse(to);
  const veil = overlay === 'transparent' ? null : parse(overlay);
  let worst = Number.POSITIVE_INFINITY;
  for (let k = 0; k <= 40; k++) {
    const { rgb } = between(first, last, start + ((end - start) * k) / 40);
    worst = Math.min(worst, contrastRatio(ink, toHex(veil ? over(veil, rgb) : rgb)));
  }
  return worst;
}

function darkestLightGround(): Rgb {
  const base = parse(lightTheme.BG_BASE).rgb;
  const glass = parse(lightTheme.GLASS_FILL);
  const stops = lightTheme.BG_GRADIENT_COLORS.map(parse);
  let darkest = over(glass, base);
  let least = Number.POSITIVE_INFINITY;
  stops.slice(1).forEach((stop, index) => {
    for (let k = 0; k <= 50; k++) {
      const ground = over(glass, over(between(stops[index] as Colour, stop, k / 50), base));
      const light = luminance(ground);
      if (light < least) {
        least = light;
        darkest = ground;
      }
    }
  });
  return darkest;
}

/** The ground under a glass row of the library's search results, at its least favourable point. */
export function searchRowGround(scheme: Scheme): string {
  if (scheme === 'dark') return toHex(over(parse(darkTheme.GLASS_FILL), parse(darkTheme.BG_BASE).rgb));
  return toHex(darkestLightGround());
}

// The search for a readable ink is too slow to repeat for every row of a list.
const folderInks = new Map<string, string>();

/** The ink of a subject's name on the library's search rows. */
export function folderInk(colour: string, scheme: Scheme): string {
  const key = scheme + colour.toUpperCase();
  let ink = folderInks.get(key);
  if (ink === undefined) {
    ink = readableOn(folderTone(colour, scheme), searchRowGround(scheme));
    folderInks.set(key, ink);
  }
  return ink;
}
