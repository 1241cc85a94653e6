import type { ReplySegment } from './answerSegments';

export const MAX_IMAGES_PER_REPLY = 4;

/** What names a picture: references that differ only in capitals, underscores or blanks are one. */
export const answerImageKey = (reference: string): string =>
  reference
    .trim()
    .replace(/[\s_]+/g, ' ')
    .toLowerCase();

const isBlank = (segment: ReplySegment): boolean => segment.kind === 'md' && !segment.text.trim();

/**
 * Which pictures are drawn where: pictures that follow each other stand in the place of their first. Repeated ones, and
 * those beyond the most that an answer shows, are left out.
 */
export function planAnswerImages(segments: readonly ReplySegment[]): Map<number, string[]> {
  const plan = new Map<number, string[]>();
  const seen = new Set<string>();
  let run: string[] | undefined;
  segments.forEach((segment, place) => {
    if (isBlank(segment)) return;
    if (segment.kind !== 'image') {
      run = undefined;
      return;
    }
    const key = answerImageKey(segment.ref);
    if (seen.has(key) || seen.size === MAX_IMAGES_PER_REPLY) return;
    seen.add(key);
    if (run) run.push(segment.ref);
    else {
      run = [segment.ref];
      plan.set(place, run);
    }
  });
  return plan;
}

/** A share of the gallery's width, so that the next card shows at the edge. */
const GALLERY_CARD_SHARE = 0.82;
const NARROWEST_CARD = 200;

export const galleryCardWidth = (galleryWidth: number): number =>
  Math.max(NARROWEST_CARD, Math.round(galleryWidth * GALLERY_CARD_SHARE));
