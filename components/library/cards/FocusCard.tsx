import { View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';
import { withOpacity } from '@/lib/theme/shadows';
import { HubCard } from '../hub/HubCard';
import { useCardStyles } from './cardStyles';
import { FocusCardFace } from './FocusCardFace';

interface FocusCardProps {
  numberSize: number;
  onChars: (characters: number) => void;
  /** The card's own width, whenever it is laid out. */
  onWidth: (width: number) => void;
}

export function FocusCard({ numberSize, onChars, onWidth }: FocusCardProps) {
  const styles = useCardStyles();
  const { theme } = useTheme();
  return (
    <HubCard
      to="timer"
      style={[styles.card, styles.stat]}
      onLayout={({ nativeEvent }) => onWidth(nativeEvent.layout.width)}
    >
      <View style={[styles.tile, { backgroundColor: withOpacity(theme.FOCUS_CYAN, 0.12) }]}>
        <Glyph name="clock" size={26} color={theme.FOCUS_CYAN} />
      </View>
      <View style={styles.figures}>
        <FocusCardFace
          timeStyle={[styles.number, { fontSize: numberSize }]}
          onChars={onChars}
          labelStyle={styles.label}
          litStyle={{ color: theme.FOCUS_CYAN }}
        />
      </View>
    </HubCard>
  );
}
