import { type ColorValue, Pressable, StyleSheet, View } from 'react-native';

interface SwitchProps {
  on: boolean;
  label: string;
  onChange: (on: boolean) => void;
  /** The track's colours. */
  colorOn: ColorValue;
  colorOff: ColorValue;
}

export const Switch = ({ on, label, onChange, colorOn, colorOff }: SwitchProps) => (
  <Pressable
    role="switch"
    aria-checked={on}
    aria-label={label}
    hitSlop={6}
    onPress={() => onChange(!on)}
    style={[styles.track, { backgroundColor: on ? colorOn : colorOff }]}
  >
    <View style={[styles.knob, on && styles.knobOn]} />
  </Pressable>
);

const styles = StyleSheet.create({
  track: { width: 52, height: 32, padding: 3, borderRadius: 16 },
  knob: { width: 26, height: 26, borderRadius: 13, backgroundColor: '#fff' },
  knobOn: { alignSelf: 'flex-end' },
});
