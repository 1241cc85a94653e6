import type { Href } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { GlyphName } from '@/components/controls/Glyph';
import { IconTile } from '@/components/controls/IconTile';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { type CatalogueKey, t } from '@/i18n';
import { writeFeedback } from '@/lib/settings/feedback';
import { SETTINGS_TILES, type SettingsTile, settingsColours, tileIsWide } from '@/lib/settings/settingsLook';

interface TileLook {
  glyph: GlyphName;
  ink: 'SETTINGS_GLYPH_STORAGE' | 'DELETE_RED' | 'SETTINGS_GLYPH_APPEARANCE';
  title: CatalogueKey;
  subtitle: CatalogueKey;
  /** The screen that it opens; feedback opens a mail. */
  route?: Href;
}

const TILES: Readonly<Record<SettingsTile, TileLook>> = {
  subjects: {
    glyph: 'folder',
    ink: 'SETTINGS_GLYPH_STORAGE',
    title: 'settings.subjects',
    subtitle: 'settings.subjects_sub',
    route: '/manage-subjects',
  },
  trash: {
    glyph: 'trash-2',
    ink: 'DELETE_RED',
    title: 'settings.recently_deleted',
    subtitle: 'settings.recently_deleted_sub',
    route: '/trash',
  },
  feedback: {
    glyph: 'message-square',
    ink: 'SETTINGS_GLYPH_APPEARANCE',
    title: 'settings.feedback',
    subtitle: 'settings.feedback_sub',
  },
};

export function SettingsTiles() {
  const openScreen = useOpenScreen();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.tiles}>
      {SETTINGS_TILES.map((id, index) => {
        const { glyph, ink, title, subtitle, route } = TILES[id];
        const wide = tileIsWide(index, SETTINGS_TILES.length);
        return (
          <Pressable
            key={id}
            role="button"
            aria-label={t(title)}
            accessibilityHint={t(subtitle)}
            onPress={() => (route ? openScreen(route) : void writeFeedback())}
            style={({ pressed }) => [styles.tile, wide && styles.wide, pressed && styles.pressed]}
          >
            <IconTile glyph={glyph} ink={theme[ink]} size={36} radius={11} glyphSize={19} />
            <View style={wide && styles.beside}>
              <Text style={styles.title}>{t(title)}</Text>
              <Text style={styles.subtitle}>{t(subtitle)}</Text>
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

const useStyles = createThemedStyles((theme, scheme) => {
  const colours = settingsColours(theme, scheme);
  return StyleSheet.create({
    tiles: { marginTop: 18, flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
    tile: {
      flexBasis: '46%',
      flexGrow: 1,
      gap: 12,
      padding: 14,
      borderRadius: 20,
      borderWidth: 1,
      borderColor: colours.cardBorder,
      backgroundColor: colours.card,
    },
    wide: { flexBasis: '100%', flexDirection: 'row', alignItems: 'center' },
    beside: { flex: 1 },
    pressed: { opacity: 0.7 },
    title: { fontSize: 16, fontWeight: '600', color: colours.text },
    subtitle: { marginTop: 2, fontSize: 13, lineHeight: 17, color: colours.sub },
  });
});
