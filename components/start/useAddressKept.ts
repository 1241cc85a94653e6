import { useNavigationContainerRef, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { Platform } from 'react-native';

/**
 * A browser's Back button restores the screens that were noted for an address. The first screen of a visit is noted
 * before it has got its key, so that Back would build it anew, without what was typed there. Any change of the
 * navigation has it noted again, even one that changes nothing.
 */
export function useAddressKept(): void {
  const router = useRouter();
  const navigation = useNavigationContainerRef();
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    // The navigation begins to note its changes only after this.
    const timer = setTimeout(() => {
      if (navigation.isReady()) router.setParams({});
    });
    return () => clearTimeout(timer);
  }, [router, navigation]);
}
