import type { ReplySegment } from '@/lib/answer/answerSegments';

/** A block of an answer that something other than prose is drawn for. */
export type WidgetBlock = Exclude<ReplySegment, { kind: 'md' | 'math' }>;

export interface AnswerWidgetProps<Kind extends WidgetBlock['kind'] = WidgetBlock['kind']> {
  /** The same object as long as the block's text is the same. */
  segment: Extract<WidgetBlock, { kind: Kind }>;
  topicId: number | null;
  /** Of a finished answer that the server knows: what the student makes of the block can be saved with it. */
  messageId?: number;
}
