import Feather from '@expo/vector-icons/Feather';
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactElement } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { subjectGlyph } from '@/lib/library/subjects/subjectIcons';
import { MaterialGlyph } from './MaterialGlyph';

/** The glyph that stands for a subject: the chosen icon, else the preset's own, else a folder. */
export function subjectIcon(
  subjectId: string,
  colour: string,
  size = 18,
  style?: StyleProp<TextStyle>,
  iconKey?: string | null,
): ReactElement {
  const glyph = subjectGlyph(subjectId, iconKey);
  // The subject's name stands beside it wherever it is drawn.
  const look = { color: colour, size, style, 'aria-hidden': true };
  if (glyph.set === 'feather') return <Feather name={glyph.name} {...look} />;
  if (glyph.set === 'ionicons') return <Ionicons name={glyph.name} {...look} />;
  return <MaterialGlyph name={glyph.name} {...look} />;
}
