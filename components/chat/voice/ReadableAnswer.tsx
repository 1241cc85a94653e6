import type { ReactNode } from 'react';
import { Readable } from '@/components/voice/Readable';
import { useReadingLook } from '@/components/voice/useReadingLook';
import { answerOwner } from '@/lib/voice/reader';

interface ReadableAnswerProps {
  rowId: string;
  text: string;
  /** The answer as it is drawn while nobody reads it. */
  children: ReactNode;
}

export const ReadableAnswer = ({ rowId, text, children }: ReadableAnswerProps) => (
  <Readable owner={answerOwner(rowId)} text={text} {...useReadingLook()}>
    {children}
  </Readable>
);
