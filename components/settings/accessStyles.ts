import { StyleSheet } from 'react-native';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { ACCESS_COLOURS, type AccessColours } from '@/lib/settings/accessLook';

export const useAccessColours = (): AccessColours => ACCESS_COLOURS[useTheme().resolved];

/** What the cards of both tabs share. */
export const useAccessCardStyles = createThemedStyles((_, scheme) => {
  const c = ACCESS_COLOURS[scheme];
  return StyleSheet.create({
    card: { padding: 16, borderRadius: 20, backgroundColor: c.card },
    switchCard: { flexDirection: 'row', alignItems: 'center', gap: 14 },
    words: { flex: 1, gap: 2 },
    title: { fontSize: 17, fontWeight: '700', color: c.ink },
    sub: { fontSize: 14, lineHeight: 19, color: c.sub },
    below: { marginTop: 10 },
    section: { marginBottom: 10, fontSize: 12, fontWeight: '800', letterSpacing: 1.2, color: c.accent },
  });
});
