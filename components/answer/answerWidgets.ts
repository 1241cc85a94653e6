import type { ComponentType } from 'react';
import type { ReplySegment } from '@/lib/answer/answerSegments';

type Widget = Exclude<ReplySegment, { kind: 'md' | 'math' }>;

export interface AnswerWidgetProps<Kind extends Widget['kind'] = Widget['kind']> {
  /** The same object as long as the block's text is the same. */
  segment: Extract<Widget, { kind: Kind }>;
  topicId: number | null;
  /** Of a finished answer that the server knows: what the student makes of the block can be saved with it. */
  messageId?: number;
}

/** What draws the blocks of an answer, by their kind. A block without its widget isn't drawn. */
export const ANSWER_WIDGETS: { readonly [Kind in Widget['kind']]?: ComponentType<AnswerWidgetProps<Kind>> } =
  {};
