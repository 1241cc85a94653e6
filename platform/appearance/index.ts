import { Appearance } from 'react-native';

/** Makes the system's own surfaces (dialogs, keyboard) follow the app's scheme. */
export const overrideAppearance = (scheme: 'light' | 'dark' | 'unspecified'): void =>
  Appearance.setColorScheme(scheme);
