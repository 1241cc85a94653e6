import { Platform } from 'react-native';

/**
 * For the end of a text that may hold nothing but a view. Phones give a line its height only where it has letters: without
 * any, the lower half of a formula or a citation would hang out below. Of the invisible letters it is one after which no
 * line ends: a citation stays with its bracket.
 */
export const NO_LETTER = Platform.OS === 'web' ? '' : '\u200c';

/** Android cuts a text off at its edges, and with them the breathing of a Greek capital that begins a line: "Ἔτι". */
export const WHOLE_LETTERS = { overflow: 'visible' } as const;
