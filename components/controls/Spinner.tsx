import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';
import { t } from '@/i18n';

/** Something is on its way. It has a name, because screen readers stop at it. */
export const Spinner = (props: ActivityIndicatorProps) => (
  <ActivityIndicator aria-label={t('common.loading')} {...props} />
);
