import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n';
import { useLessonPageStyles } from './LessonPage';

/** Why something of the page isn't there, and the way to try once more. */
export function LoadFailure({ message, onRetry }: { message: string; onRetry: () => void }) {
  const styles = useLessonPageStyles();
  return (
    <View>
      <Text role="alert" accessibilityLiveRegion="assertive" style={styles.detail}>
        {message}
      </Text>
      <Pressable
        role="button"
        onPress={onRetry}
        style={({ pressed }) => [styles.textButton, pressed && styles.pressed]}
      >
        <Text style={styles.textButtonLabel}>{t('common.try_again')}</Text>
      </Pressable>
    </View>
  );
}
