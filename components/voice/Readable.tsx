import { type ReactNode, useMemo } from 'react';
import { reader } from '@/lib/voice/reader';
import { readingDoc } from '@/lib/voice/readingDoc';
import { type ReadingLook, ReadingText } from './ReadingText';
import { useReadingOwner } from './useReader';

interface ReadableProps extends ReadingLook {
  owner: string;
  text: string;
  /** The text as it looks while nobody reads it. */
  children: ReactNode;
}

/** Shows a text word by word while it is read aloud. */
export function Readable({ owner, text, children, ...look }: ReadableProps) {
  const reading = useReadingOwner(owner);
  const doc = useMemo(() => (reading ? (reader.get().doc ?? readingDoc(text)) : null), [reading, text]);
  return doc ? <ReadingText owner={owner} doc={doc} {...look} /> : children;
}
