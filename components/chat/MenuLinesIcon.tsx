import { type ColorValue, View } from 'react-native';
import { MENU_LINES } from '@/lib/chat/chatLook';

/** Three lines that shorten from top to bottom. */
export function MenuLinesIcon({ size, color }: { size: number; color: ColorValue }) {
  const scale = size / MENU_LINES.box;
  const thickness = MENU_LINES.stroke * scale;
  return (
    <View aria-hidden style={{ width: size, height: size }}>
      {MENU_LINES.centres.map((centre, line) => (
        <View
          key={centre}
          style={{
            position: 'absolute',
            top: centre * scale - thickness / 2,
            left: MENU_LINES.left * scale - thickness / 2,
            width: ((MENU_LINES.ends[line] ?? MENU_LINES.left) - MENU_LINES.left) * scale + thickness,
            height: thickness,
            borderRadius: thickness / 2,
            backgroundColor: color,
          }}
        />
      ))}
    </View>
  );
}
