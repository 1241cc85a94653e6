import { BackHandler } from 'react-native';

/**
 * The newest listener is asked first; one that answers true has dealt with the press. Returns the function that stops
 * listening.
 */
export function onBackButton(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
