import { settingsFor } from './environment';

export type { BuildSettings } from './types';

// 10.0.2.2 is how an Android emulator reaches the computer that it runs on.
export const settings = settingsFor('http://10.0.2.2:4600');
