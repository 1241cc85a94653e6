import { Text, View } from 'react-native';
import { Switch } from '@/components/controls/Switch';
import { useAccessCardStyles, useAccessColours } from './accessStyles';

interface SwitchCardProps {
  title: string;
  sub: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

export function SwitchCard({ title, sub, on, onChange }: SwitchCardProps) {
  const styles = useAccessCardStyles();
  const { knobOn, knobOff } = useAccessColours();
  return (
    <View style={[styles.card, styles.switchCard]}>
      <View style={styles.words}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.sub}>{sub}</Text>
      </View>
      <Switch on={on} label={title} onChange={onChange} colorOn={knobOn} colorOff={knobOff} />
    </View>
  );
}
