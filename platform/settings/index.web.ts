import { settingsFor } from './environment';

export type { BuildSettings } from './types';

// The stand-in for the online services also serves the page, so without other settings they share one address.
export const settings = settingsFor(window.location.origin);
