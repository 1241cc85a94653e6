import { planAnswerImages } from './answerImages';
import type { ReplySegment } from './answerSegments';
import { practiceCardBottom, practiceCardTop } from './blocks/practiceCards';

/** What a widget has to know of the segments around it. */
export interface WidgetNeighbours {
  /** Of a picture: the references of all that are drawn in its place. None: another place draws it, or no place. */
  pictures?: readonly string[];
  /** Of a card to practise with: the space above and below it, in points. */
  top?: number;
  bottom?: number;
}

export function neighboursOf(segments: readonly ReplySegment[]): WidgetNeighbours[] {
  const pictures = planAnswerImages(segments);
  const kinds = segments.map((segment) =>
    segment.kind === 'md' && !segment.text.trim() ? 'blank' : segment.kind,
  );
  return segments.map(({ kind }, place) => {
    if (kind === 'image') return { pictures: pictures.get(place) };
    if (kind === 'cards' || kind === 'quiz') {
      return { top: practiceCardTop(kinds, place), bottom: practiceCardBottom(kinds, place) };
    }
    return {};
  });
}
