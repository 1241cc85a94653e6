import { useState } from 'react';
import {
  ActivityIndicator,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  useWindowDimensions,
  View,
} from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { FadingLayer, KeptWhileLeaving } from '@/components/layout/ModalLayer';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import type { ReportReason } from '@/lib/backend/threads';
import { canSendReport, REPORT_NOTE_MAX, REPORT_REASONS, reasonLabel } from '@/lib/chat/answerReports';
import { androidShadow } from '@/lib/theme/shadows';
import { useChatPlaces } from '../ChatContext';

interface ReportSheetProps {
  visible: boolean;
  /** A rejection keeps the form open, as it was filled in. */
  onSend: (reason: ReportReason, note: string) => Promise<void>;
  onClose: () => void;
}

/** Asks what is wrong with an answer. */
export function ReportSheet({ visible, onSend, onClose }: ReportSheetProps) {
  const [sending, setSending] = useState(false);
  const close = () => {
    if (!sending) onClose();
  };

  async function send(reason: ReportReason, note: string): Promise<void> {
    setSending(true);
    try {
      await onSend(reason, note);
    } catch {
      // The student has been told, and can try again.
    } finally {
      setSending(false);
    }
  }

  return (
    <FadingLayer shown={visible} onBack={close} label={t('report.title')}>
      <KeptWhileLeaving leaving={!visible}>
        <ReportCard sending={sending} onSend={(reason, note) => void send(reason, note)} onClose={close} />
      </KeptWhileLeaving>
    </FadingLayer>
  );
}

interface ReportCardProps {
  sending: boolean;
  onSend: (reason: ReportReason, note: string) => void;
  onClose: () => void;
}

function ReportCard({ sending, onSend, onClose }: ReportCardProps) {
  const [reason, setReason] = useState<ReportReason | null>(null);
  const [note, setNote] = useState('');
  const { height } = useWindowDimensions();
  const { keyboardInset } = useChatPlaces();
  const { theme } = useTheme();
  const styles = useStyles();
  const ready = canSendReport(reason, sending);
  return (
    <View style={[styles.screen, { paddingBottom: keyboardInset }]}>
      <Pressable role="button" aria-label={t('common.dismiss')} onPress={onClose} style={styles.scrim} />
      <View style={[styles.card, { maxHeight: 0.9 * height }]}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          <Text role="heading" style={styles.title}>
            {t('report.title')}
          </Text>
          <Text style={styles.intro}>{t('report.intro')}</Text>
          <View role="radiogroup" aria-label={t('report.intro')}>
            {REPORT_REASONS.map((offered) => (
              <Reason
                key={offered}
                label={reasonLabel(offered)}
                chosen={offered === reason}
                locked={sending}
                onPress={() => setReason(offered)}
              />
            ))}
          </View>
          <TextInput
            aria-label={t('report.note_placeholder')}
            multiline
            editable={!sending}
            maxLength={REPORT_NOTE_MAX}
            value={note}
            onChangeText={setNote}
            placeholder={t('report.note_placeholder')}
            placeholderTextColor={theme.STATE_DETAIL}
            style={styles.note}
          />
          <View style={styles.buttons}>
            <Pressable
              role="button"
              onPress={onClose}
              style={({ pressed }) => [styles.button, styles.cancel, pressed && styles.pressed]}
            >
              <Text style={[styles.label, styles.cancelLabel]}>{t('common.cancel')}</Text>
            </Pressable>
            <Pressable
              role="button"
              aria-label={t('report.send')}
              aria-disabled={!ready}
              aria-busy={sending}
              disabled={!ready}
              onPress={() => reason && onSend(reason, note)}
              style={({ pressed }) => [
                styles.button,
                styles.send,
                pressed && styles.pressed,
                reason === null && styles.disabled,
              ]}
            >
              {sending ? (
                <ActivityIndicator color="#fff" />
              ) : (
                <Text style={[styles.label, styles.sendLabel]}>{t('report.send')}</Text>
              )}
            </Pressable>
          </View>
        </ScrollView>
      </View>
    </View>
  );
}

interface ReasonProps {
  label: string;
  chosen: boolean;
  locked: boolean;
  onPress: () => void;
}

function Reason({ label, chosen, locked, onPress }: ReasonProps) {
  const { theme } = useTheme();
  const styles = useStyles();
  return (
    <Pressable
      role="radio"
      aria-label={label}
      aria-checked={chosen}
      aria-disabled={locked}
      disabled={locked}
      onPress={onPress}
      style={({ pressed }) => [styles.reason, pressed && styles.pressed]}
    >
      <Glyph
        name={chosen ? 'check-circle' : 'circle'}
        size={20}
        color={chosen ? theme.ACCENT_INK : theme.INK_DIM}
      />
      <Text style={styles.reasonLabel}>{label}</Text>
    </Pressable>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    screen: { flex: 1, justifyContent: 'center', paddingHorizontal: 14 },
    scrim: { ...StyleSheet.absoluteFill, backgroundColor: theme.SHEET_SCRIM },
    card: {
      width: '100%',
      maxWidth: 520,
      alignSelf: 'center',
      borderRadius: 22,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.SHEET_PANEL_FILL,
      ...androidShadow(theme.SHADOW_PLUM, 10, 0.18, 30),
    },
    content: { padding: 20, gap: 14 },
    title: {
      fontSize: 21,
      lineHeight: 25.2,
      fontWeight: '700',
      letterSpacing: -0.4,
      color: theme.TEXT_PRIMARY_ALT,
    },
    intro: { marginTop: -8, fontSize: 14, lineHeight: 19, color: theme.MODAL_SUBTEXT },
    reason: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
    reasonLabel: { flex: 1, fontSize: 16, lineHeight: 21, color: theme.TEXT_PRIMARY },
    note: {
      height: 88,
      paddingVertical: 12,
      paddingHorizontal: 16,
      borderRadius: 14,
      borderWidth: 1,
      borderColor: theme.FIELD_BORDER,
      backgroundColor: theme.FIELD_BG,
      fontSize: 16,
      lineHeight: 21,
      textAlignVertical: 'top',
      outlineColor: theme.ACCENT,
      color: theme.TEXT_PRIMARY,
    },
    buttons: { flexDirection: 'row', gap: 10 },
    button: { flex: 1, height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
    pressed: { opacity: 0.7 },
    disabled: { opacity: 0.45 },
    label: { fontSize: 16, fontWeight: '600' },
    cancel: { backgroundColor: theme.CANCEL_FILL },
    cancelLabel: { color: theme.TEXT_PRIMARY },
    send: { backgroundColor: theme.ACCENT },
    sendLabel: { color: '#fff' },
  }),
);
