import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, Text } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useStore, useStoreLater } from '@/components/controls/useStore';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import {
  expertRetryOf,
  expertSpentNotice,
  expertStanding,
  tryExpertPress,
} from '@/lib/chat/thread/expertAnswers';
import { showAlert } from '@/lib/controls/dialogs';
import { useChat } from '../ChatContext';

/** Asks the question behind a fast answer again, in the expert mode. */
export function RedoWithExpert({ rowId }: { rowId: string }) {
  const chat = useChat();
  const locked = useStore(chat.locked);
  const disabled = useStoreLater(chat.busy) || locked;
  const router = useRouter();
  const { theme } = useTheme();
  const styles = useStyles();

  function redo(): void {
    const plan = chat.usage.plan.get();
    if (tryExpertPress(expertStanding(plan)) === 'explain') {
      const { title, body } = expertSpentNotice(plan);
      showAlert(title, body, [
        { text: t('common.ok'), style: 'cancel' },
        { text: t('limit.see_usage'), onPress: () => router.push('/usage') },
      ]);
      return;
    }
    const rows = chat.rows.get();
    const question = expertRetryOf(
      rows,
      rows.findIndex(({ id }) => id === rowId),
    );
    if (question) void chat.send({ ...question, mode: 'expert' });
  }

  return (
    <Pressable
      role="button"
      aria-label={t('chat.try_expert')}
      accessibilityHint={t('chat.try_expert_hint')}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={8}
      onPress={redo}
      style={({ pressed }) => [styles.pill, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <Glyph name="refresh-cw" size={13} color={theme.ACCENT_INK} />
      <Text style={styles.label}>{t('chat.try_expert')}</Text>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    pill: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      height: 30,
      marginLeft: 4,
      paddingHorizontal: 12,
      borderRadius: 15,
      backgroundColor: theme.ACCENT_SOFT,
    },
    pressed: { opacity: 0.6 },
    disabled: { opacity: 0.4 },
    label: { fontSize: 13, fontWeight: '600', color: theme.ACCENT_INK },
  }),
);
