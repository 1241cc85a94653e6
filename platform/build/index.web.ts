import Constants from 'expo-constants';

/** A page is always the newest build. */
export const buildNumber = (): number | null => null;

export const runsInSandboxClient = (): boolean => false;

export const appVersion = (): string | null => Constants.expoConfig?.version ?? null;

export const phoneSystem = (): { name: string; level: number } => ({ name: 'web', level: 0 });
