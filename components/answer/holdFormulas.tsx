import { isValidElement, type ReactElement, type ReactNode } from 'react';
import { Platform, Text, type TextStyle } from 'react-native';
import { InlineMath } from './InlineMath';

const ONE_LINE = { whiteSpace: 'nowrap' } as TextStyle;

const isFormula = (word: ReactNode): word is ReactElement => isValidElement(word) && word.type === InlineMath;

/**
 * The words and formulas of a text, with every bracket, apostrophe and comma on the line of the formula that it touches.
 * Phones do so anyway; browsers break a line on both sides of whatever isn't text.
 */
export function holdFormulas(words: ReactNode[]): ReactNode[] {
  if (Platform.OS !== 'web') return words;
  const held = [...words];
  const take = (place: number, touching: RegExp): string => {
    const word = held[place];
    if (typeof word !== 'string') return '';
    held[place] = word.replace(touching, '');
    return touching.exec(word)?.[0] ?? '';
  };
  words.forEach((word, place) => {
    if (!isFormula(word)) return;
    const before = take(place - 1, /\S{1,12}$/);
    const after = take(place + 1, /^[^\s\p{L}\p{N}\p{Ps}\p{Pi}]+/u);
    if (!before && !after) return;
    held[place] = (
      <Text key={word.key} style={ONE_LINE}>
        {before}
        {word}
        {after}
      </Text>
    );
  });
  return held;
}
