import { Text } from 'react-native';
import { t } from '@/i18n';

export default function Index() {
  return <Text>{t('welcome.tag')}</Text>;
}
