import { type ColorValue, Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { t } from '@/i18n';
import { useReadAloud } from './useReader';

interface ReadAloudButtonProps {
  /** The key under which the text is read. */
  owner: string;
  text: string;
  /** A lesson is being recorded, or the recording is paused. */
  capturing: boolean;
  color: ColorValue;
  style?: StyleProp<ViewStyle>;
  size?: number;
}

export function ReadAloudButton({ owner, text, capturing, color, style, size = 16 }: ReadAloudButtonProps) {
  const { available, reading, toggle } = useReadAloud(owner, text, capturing);
  if (!available) return null;
  return (
    <Pressable
      role="button"
      aria-label={t(reading ? 'read.stop' : 'read.aloud')}
      onPress={toggle}
      style={({ pressed }) => [style, pressed && { opacity: 0.6 }]}
    >
      <Glyph name={reading ? 'square' : 'volume-2'} size={size} color={color} />
    </Pressable>
  );
}
