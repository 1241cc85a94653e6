import { t } from '@/i18n';
import { showAlert } from '@/lib/controls/dialogs';

export const askDisconnect = (name: string, body: string, onDisconnect: () => void): void =>
  showAlert(t('connectors.disconnect_title', { name }), body, [
    { text: t('common.cancel'), style: 'cancel' },
    { text: t('connectors.disconnect'), style: 'destructive', onPress: onDisconnect },
  ]);
