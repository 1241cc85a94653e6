import { StyleSheet } from 'react-native';
import { createEasyThemedStyles } from '@/components/theme/easyReading';
import { ROUND_RADIUS, roundScroll } from '../round/roundStyles';

export const useQuizStyles = createEasyThemedStyles((theme, _, easy) => {
  const surface = {
    borderWidth: 1,
    borderColor: easy?.surfaceLine ?? theme.GLASS_BORDER,
    backgroundColor: easy?.surface ?? theme.GLASS_A82,
  };
  const sectionLabel = { fontSize: 13, fontWeight: '600', letterSpacing: 1.2 } as const;
  return StyleSheet.create({
    scroll: roundScroll.view,
    column: { ...roundScroll.content, gap: 12 },

    note: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    noteWords: { flex: 1, gap: 2 },
    noteTitle: { ...sectionLabel, color: theme.TEXT_SECONDARY },
    noteLine: { fontSize: 15, fontWeight: '700', color: theme.TEXT_PRIMARY },
    finish: { minHeight: 44, justifyContent: 'center' },
    finishText: { fontSize: 16, fontWeight: '600', color: theme.ACCENT_INK },
    pressedText: { opacity: 0.55 },

    question: { ...surface, borderRadius: ROUND_RADIUS, padding: 20, gap: 14 },
    right: { borderColor: theme.SUCCESS_BORDER },
    wrong: { borderColor: theme.ERROR_BORDER },
    chip: { alignSelf: 'flex-start', borderRadius: 10, paddingVertical: 6, paddingHorizontal: 10 },
    chipText: { fontSize: 12, fontWeight: '600', letterSpacing: 1.5 },
    questionText: {
      fontSize: 24,
      fontWeight: '600',
      lineHeight: 30,
      letterSpacing: -0.3,
      color: theme.TEXT_PRIMARY,
    },
    explanation: { fontSize: 15, lineHeight: 22, color: easy?.inkSoft ?? theme.TEXT_SECONDARY },

    option: {
      ...surface,
      minHeight: 60,
      borderRadius: 18,
      paddingVertical: 12,
      paddingHorizontal: 14,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      overflow: 'hidden',
    },
    other: { opacity: 0.45 },
    wash: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
    badge: {
      width: 30,
      height: 30,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.TRACK_BG,
    },
    letter: { fontSize: 14, fontWeight: '600', color: theme.TEXT_SECONDARY },
    optionText: { flex: 1, fontSize: 17, fontWeight: '500', lineHeight: 23, color: theme.TEXT_PRIMARY },
    optionPressed: { transform: [{ scale: 0.98 }] },

    skipRow: { height: 52, alignItems: 'center', justifyContent: 'center' },
    skip: {
      minHeight: 44,
      borderRadius: 22,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingLeft: 20,
      paddingRight: 14,
      backgroundColor: theme.ACCENT_SOFT,
    },
    skipText: { fontSize: 16, fontWeight: '600', color: theme.ACCENT_INK },

    section: { ...sectionLabel, marginTop: 6, marginLeft: 4, color: theme.TEXT_SECONDARY },
    row: { padding: 16, gap: 10 },
    ruled: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.ROW_DIVIDER },
    rowQuestion: { fontSize: 16, fontWeight: '500', lineHeight: 22, color: theme.TEXT_PRIMARY },
    pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    pill: {
      maxWidth: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      borderRadius: 9,
      paddingVertical: 5,
      paddingHorizontal: 9,
    },
    pillText: { flexShrink: 1, fontSize: 14, fontWeight: '500', lineHeight: 19 },
  });
});
