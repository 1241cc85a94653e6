import { type Href, useNavigation, useRouter } from 'expo-router';

/**
 * Opens another screen above this one. The second tap of a fast finger comes while that one already slides in, and would
 * open it twice.
 */
export function useOpenScreen(): (screen: Href) => void {
  const router = useRouter();
  const navigation = useNavigation();
  return (screen) => {
    if (navigation.isFocused()) router.push(screen);
  };
}
