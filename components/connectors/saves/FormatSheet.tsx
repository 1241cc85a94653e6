import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { createThemedStyles } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { connectorName } from '@/lib/connectors/connectorWords';
import { googleStore } from '@/lib/connectors/online/googleStore';
import { codeOf, googleErrorWords } from '@/lib/connectors/online/onlineWords';
import { showAlert } from '@/lib/controls/dialogs';
import { useOneAtATime } from '../page/useOneAtATime';
import { ChoiceRow, SaveSheet } from './SaveSheet';

export type DriveFormat = 'pdf' | 'doc';

interface FormatSheetProps {
  open: boolean;
  onClose: () => void;
  /** Rejects with the backend's refusal. */
  onSave: (format: DriveFormat) => Promise<void>;
}

const FORMATS = ['pdf', 'doc'] as const satisfies readonly DriveFormat[];

/** Asks in which form something goes to Google Drive. */
export function FormatSheet({ open, onClose, onSave }: FormatSheetProps) {
  const styles = useStyles();
  const [format, setFormat] = useState<DriveFormat>('pdf');

  function close() {
    setFormat('pdf');
    onClose();
  }

  const [saving, save] = useOneAtATime(async (sameAccount) => {
    try {
      await onSave(format);
      close();
    } catch (error) {
      if (!sameAccount()) return;
      const code = codeOf(error);
      const known = code === 'google_reconnect' || code === 'google_busy';
      showAlert(connectorName('drive'), known ? googleErrorWords(code) : t('google.save_failed'));
      if (code !== 'google_reconnect') return;
      void googleStore.refresh();
      close();
    }
  });

  return (
    <SaveSheet
      open={open}
      title={t('google.save_title')}
      line={t('google.save_sub')}
      saving={saving}
      onClose={close}
      onSave={save}
    >
      <View role="radiogroup" aria-label={t('google.save_title')}>
        {FORMATS.map((choice) => {
          const name = t(`google.format_${choice}`);
          const sub = t(`google.format_${choice}_sub`);
          return (
            <ChoiceRow
              key={choice}
              chosen={choice === format}
              label={`${name}, ${sub}`}
              onChoose={() => setFormat(choice)}
            >
              <Text style={styles.name}>{name}</Text>
              <Text style={styles.sub}>{sub}</Text>
            </ChoiceRow>
          );
        })}
      </View>
    </SaveSheet>
  );
}

const useStyles = createThemedStyles((theme) =>
  StyleSheet.create({
    name: { fontSize: 16, fontWeight: '600', color: theme.TEXT_PRIMARY },
    sub: { fontSize: 13, lineHeight: 18, color: theme.MODAL_SUBTEXT },
  }),
);
