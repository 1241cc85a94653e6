import { type ColorValue, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

interface PinIconProps {
  size?: number;
  color?: ColorValue;
  filled?: boolean;
}

/** Marks what the student has pinned to the front. */
export const PinIcon = ({ size = 12, color = '#888', filled = false }: PinIconProps) => (
  <View aria-hidden>
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
      <Path
        d="M8.5 3.5h7l-1 6 3.2 3.3V15H6.3v-2.2l3.2-3.3ZM12 15v6"
        stroke={color}
        strokeWidth={1.7}
        strokeLinecap="round"
        strokeLinejoin="round"
        fill={filled ? color : 'none'}
      />
    </Svg>
  </View>
);
