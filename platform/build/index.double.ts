export const build: {
  number: number | null;
  sandbox: boolean;
  system: { name: string; level: number };
} = { number: null, sandbox: false, system: { name: 'android', level: 36 } };

export const buildNumber = (): number | null => build.number;
export const runsInSandboxClient = (): boolean => build.sandbox;
export const appVersion = (): string | null => null;
export const phoneSystem = (): { name: string; level: number } => build.system;
