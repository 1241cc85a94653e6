import * as SplashScreen from 'expo-splash-screen';

// The splash screen going early or late is nothing to stop the app for.
const ignore = () => {};

export const splash = {
  keep: () => void SplashScreen.preventAutoHideAsync().catch(ignore),
  hide: () => void SplashScreen.hideAsync().catch(ignore),
};
