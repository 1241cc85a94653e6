import { t } from '@/i18n';

/** The longest passage that goes with a question, in characters as people count them. */
export const QUOTE_MAX_CHARS = 2000;
const CHIP_CHARS = 60;

/** The text cut to so many characters. No emoji is cut in half. */
export function clip(text: string, most: number): string {
  if (text.length <= most) return text;
  const characters = Array.from(text);
  return characters.length <= most
    ? text
    : `${characters
        .slice(0, most - 1)
        .join('')
        .trimEnd()}…`;
}

/** A passage as it goes with the question; null when there is nothing in it. */
export const quoteForSend = (passage: string | null | undefined): string | null =>
  clip(passage?.trim() ?? '', QUOTE_MAX_CHARS) || null;

/** The quote in the composer, on one line. */
export const quoteChipLabel = (quote: string): string =>
  t('chat.quote_chip', { text: clip(quote.replace(/\s+/g, ' ').trim(), CHIP_CHARS) });
