import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AboveKeyboard } from '@/components/layout/AboveKeyboard';
import { KeptWhileLeaving, ModalLayer } from '@/components/layout/ModalLayer';
import { SheetScrim } from '@/components/layout/SheetParts';
import { createThemedStyles, useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { SHEET_NARROW } from '@/lib/layout/sheetDrag';
import { androidShadow } from '@/lib/theme/shadows';
import { ClassForm, type ClassFormProps, classFormTitle } from './ClassForm';
import { useClassSheetMotion } from './useClassSheetMotion';

interface ClassSheetProps {
  /** The class to write; null while the sheet is closed. */
  form: Omit<ClassFormProps, 'onCancel'> | null;
  onClose: () => void;
}

/** Where a class is added, changed and deleted. */
export function ClassSheet({ form, onClose }: ClassSheetProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const open = form !== null;
  const { present, drag, panelStyle, scrimStyle, onHeight } = useClassSheetMotion(open, onClose);
  if (!present) return null;
  return (
    <ModalLayer onBack={onClose} label={form ? classFormTitle(form.edited) : undefined}>
      <AboveKeyboard reachesFoot style={[styles.place, { paddingTop: top }, !open && styles.untouchable]}>
        <Animated.View
          onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
          style={[styles.panel, { paddingBottom: bottom + 24 }, panelStyle]}
        >
          <GestureDetector gesture={drag}>
            <View style={styles.handle}>
              <View aria-hidden style={styles.bar} />
            </View>
          </GestureDetector>
          <KeptWhileLeaving leaving={!open}>
            {form && <ClassForm {...form} onCancel={onClose} />}
          </KeptWhileLeaving>
        </Animated.View>
      </AboveKeyboard>
      <Animated.View style={[StyleSheet.absoluteFill, !open && styles.untouchable, scrimStyle]}>
        <SheetScrim onPress={onClose} color={theme.SCHEDULE_SCRIM} label={t('schedule.dismiss')} />
      </Animated.View>
    </ModalLayer>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    place: { flex: 1, zIndex: 1, pointerEvents: 'box-none' },
    untouchable: { pointerEvents: 'none' },
    panel: {
      ...SHEET_NARROW,
      flex: 1,
      borderTopLeftRadius: 32,
      borderTopRightRadius: 32,
      backgroundColor: theme.SHEET_PANEL_FILL,
      ...androidShadow(theme.SHADOW_SCHEDULE_SHEET, -8, 0.16, 30),
    },
    handle: { height: 40, paddingTop: 12, alignItems: 'center' },
    bar: { width: 40, height: 5, borderRadius: 2.5, backgroundColor: theme.SCHEDULE_HANDLE },
  }),
);
