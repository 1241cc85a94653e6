import { useMemo } from 'react';
import { useEasyReading } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { PROSE_FONT_SIZE, PROSE_LETTER_SPACING, PROSE_LINE_HEIGHT } from '@/lib/answer/prose/proseMetrics';
import { faceStyle } from '@/lib/settings/easyFonts';
import { EASY_BODY_SIZE } from '@/lib/settings/easySpacing';
import type { ReadingLook } from './ReadingText';

/** How an answer looks while it is read aloud: like its ordinary text. */
export function useReadingLook(): ReadingLook {
  const { theme } = useTheme();
  const easy = useEasyReading();
  return useMemo(() => {
    const { active, prefs, metrics, text, family } = easy;
    const size = active ? EASY_BODY_SIZE : PROSE_FONT_SIZE;
    const heading = size + 4;
    return {
      textStyle: {
        fontSize: PROSE_FONT_SIZE,
        lineHeight: PROSE_LINE_HEIGHT,
        letterSpacing: PROSE_LETTER_SPACING,
        fontWeight: active ? '400' : '500',
        color: theme.TEXT_PRIMARY,
        ...text(EASY_BODY_SIZE, 400),
      },
      headingStyle: {
        fontSize: heading,
        lineHeight: Math.round(1.4 * heading),
        fontWeight: '700',
        ...faceStyle(family(700)),
      },
      wordGap: active ? metrics(size).wordGap : '',
      highlight: !active || prefs.highlight,
    };
  }, [easy, theme]);
}
