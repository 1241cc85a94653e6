import { settingsFor } from './environment';

export type { BuildSettings } from './types';

export const settings = settingsFor('http://quolo.test');
