import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FadingLayer, KeptWhileLeaving } from '@/components/layout/ModalLayer';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { androidShadow } from '@/lib/theme/shadows';

interface NameDialogProps {
  visible: boolean;
  title: string;
  subtitle?: string;
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  maxLength?: number;
  /** Names the limit, once the text has reached it. */
  capLine?: string | null;
  canSave: boolean;
  /** A save is on its way; nothing can be changed meanwhile, nor cancelled unless `closesWhilePending`. */
  pending: boolean;
  closesWhilePending?: boolean;
  /** Begins with the name under the caret and the keyboard up. */
  focusOnOpen?: boolean;
  onCancel: () => void;
  onSave: () => void;
  /** What else can be changed, under the name. */
  children?: ReactNode;
}

/** Asks for a new name. The screen that shows it also closes it. */
export function NameDialog(props: NameDialogProps) {
  const { visible, title, pending, closesWhilePending, onCancel } = props;
  useLanguageUpdates();
  const cancel = () => {
    if (!pending || closesWhilePending) onCancel();
  };
  return (
    <FadingLayer shown={visible} onBack={cancel} label={title}>
      <KeptWhileLeaving leaving={!visible}>
        <NameCard {...props} onCancel={cancel} />
      </KeptWhileLeaving>
    </FadingLayer>
  );
}

/** Above where a phone's keyboard rises. */
const CARD_TOP = 210;
/** Windows lower than this are phones lying on their side, where the keyboard leaves the top alone. */
const LOW_WINDOW = 520;

function NameCard(props: NameDialogProps) {
  const { title, subtitle, value, onChange, placeholder, maxLength, capLine, children } = props;
  const { canSave, pending, focusOnOpen = true, onCancel, onSave } = props;
  const styles = useStyles();
  const { theme } = useTheme();
  const { top } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const field = useRef<TextInput>(null);
  const [caret, setCaret] = useState<{ start: number; end: number }>();
  const ready = canSave && !pending;
  const save = () => {
    if (ready) onSave();
  };

  /** A name is mostly lengthened. The student moves the caret from there, so it isn't held. */
  function caretToEnd() {
    setCaret({ start: value.length, end: value.length });
    setTimeout(() => setCaret(undefined));
  }

  useEffect(() => {
    if (!focusOnOpen) return;
    // A phone opens its keyboard only for a field that is already on the screen.
    const timer = setTimeout(() => field.current?.focus(), 60);
    return () => clearTimeout(timer);
  }, [focusOnOpen]);

  return (
    <View style={styles.screen}>
      <View style={[styles.card, { marginTop: height < LOW_WINDOW ? top + 12 : CARD_TOP }]}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        {subtitle !== undefined && <Text style={styles.subtitle}>{subtitle}</Text>}
        <TextInput
          ref={field}
          aria-label={title}
          value={value}
          onChangeText={onChange}
          placeholder={placeholder}
          placeholderTextColor={theme.STATE_DETAIL}
          maxLength={maxLength}
          editable={!pending}
          selection={caret}
          onFocus={caretToEnd}
          returnKeyType="done"
          submitBehavior="submit"
          onSubmitEditing={save}
          style={styles.field}
        />
        {capLine != null && (
          <Text aria-live="polite" style={styles.cap}>
            {capLine}
          </Text>
        )}
        {children}
        <View style={styles.buttons}>
          <Pressable
            role="button"
            onPress={onCancel}
            style={({ pressed }) => [styles.button, styles.cancel, pressed && styles.pressed]}
          >
            <Text style={[styles.label, styles.cancelLabel]}>{t('common.cancel')}</Text>
          </Pressable>
          <Pressable
            role="button"
            aria-label={t('common.save')}
            aria-disabled={!ready}
            aria-busy={pending}
            disabled={!ready}
            onPress={save}
            style={({ pressed }) => [
              styles.button,
              styles.save,
              pressed && styles.pressed,
              !ready && styles.disabled,
            ]}
          >
            {pending ? (
              <ActivityIndicator color="#fff" />
            ) : (
              <Text style={[styles.label, styles.saveLabel]}>{t('common.save')}</Text>
            )}
          </Pressable>
        </View>
      </View>
      <Pressable role="button" aria-label={t('common.dismiss')} onPress={onCancel} style={styles.scrim} />
    </View>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    screen: { flex: 1, paddingHorizontal: 14 },
    scrim: { ...StyleSheet.absoluteFill, backgroundColor: theme.SHEET_SCRIM },
    card: {
      zIndex: 1,
      width: '100%',
      maxWidth: 520,
      alignSelf: 'center',
      padding: 20,
      gap: 14,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: theme.GLASS_BORDER,
      backgroundColor: theme.SHEET_PANEL_FILL,
      ...androidShadow(theme.SHADOW_PLUM, 10, 0.18, 30),
    },
    title: {
      fontSize: 21,
      lineHeight: 25.2,
      fontWeight: '700',
      letterSpacing: -0.4,
      color: theme.TEXT_PRIMARY_ALT,
    },
    subtitle: { marginTop: -8, fontSize: 14, lineHeight: 19, color: theme.MODAL_SUBTEXT },
    field: {
      height: 52,
      paddingHorizontal: 16,
      borderRadius: 14,
      borderWidth: 1,
      borderColor: theme.FIELD_BORDER,
      backgroundColor: theme.FIELD_BG,
      fontSize: 17,
      outlineColor: theme.ACCENT,
      color: theme.TEXT_PRIMARY,
    },
    cap: { marginTop: -6, fontSize: 12, lineHeight: 17.4, color: theme.STATE_DETAIL },
    buttons: { flexDirection: 'row', gap: 10 },
    button: { flex: 1, height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
    pressed: { opacity: 0.7 },
    disabled: { opacity: 0.45 },
    label: { fontSize: 16, fontWeight: '600' },
    cancel: { backgroundColor: theme.CANCEL_FILL },
    cancelLabel: { color: theme.TEXT_PRIMARY },
    save: { backgroundColor: theme.ACCENT },
    saveLabel: { color: '#fff' },
  }),
);
