import { LinearGradient } from 'expo-linear-gradient';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { type LogoKind, logoSource } from '@/components/controls/logos';
import { useTheme } from '@/components/theme/ThemeProvider';
import { AUTH_DARK_TILE } from '@/lib/signup/authColours';
import { crumb } from '@/lib/start/crumbs';
import { androidShadow } from '@/lib/theme/shadows';
import { Picture } from '@/platform/pictures';

interface AuthLogoProps {
  size: number;
  /** Corner radius. */
  radius: number;
}

/** The app's logo on its tile. */
export function AuthLogo({ size, radius }: AuthLogoProps) {
  const { resolved, theme } = useTheme();
  const dark = resolved === 'dark';
  const kind: LogoKind = dark ? 'ribbonDark' : 'tile';
  const picture = dark ? Math.round(size * 0.66) : size;
  const laidOutAt = useRef<number>(undefined);
  const seen = useRef(false);

  function noteShown() {
    if (seen.current) return;
    seen.current = true;
    crumb('logo', 'mount→loaded', `${Date.now() - (laidOutAt.current ?? Date.now())} ms, ${kind}, ${size}`);
  }

  const square = { width: size, height: size, borderRadius: radius };
  const logo = <Picture source={logoSource(kind, size)} size={picture} onShown={noteShown} />;
  return (
    <View
      accessible
      role="img"
      aria-label="Quolo"
      onLayout={() => {
        laidOutAt.current ??= Date.now();
      }}
      style={[square, dark ? styles.darkTile : androidShadow(theme.ACCENT, 24, 0.35, 30)]}
    >
      {dark ? (
        <LinearGradient
          colors={AUTH_DARK_TILE.gradient}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={[square, styles.clipped, styles.rim]}
        >
          {logo}
        </LinearGradient>
      ) : (
        <View style={[square, styles.clipped]}>{logo}</View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  clipped: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  darkTile: {
    backgroundColor: AUTH_DARK_TILE.gradient[1],
    ...androidShadow(AUTH_DARK_TILE.shadow, 24, AUTH_DARK_TILE.shadowOpacity, 30),
  },
  rim: { borderWidth: 1, borderColor: AUTH_DARK_TILE.border },
});
