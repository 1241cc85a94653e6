import { StatusBar } from 'react-native';

export type StatusBarStyle = 'light-content' | 'dark-content';

export const setStatusBarStyle = (style: StatusBarStyle): void => StatusBar.setBarStyle(style, false);
