export const build: { number: number | null; sandbox: boolean } = { number: null, sandbox: false };

export const buildNumber = (): number | null => build.number;
export const runsInSandboxClient = (): boolean => build.sandbox;
export const appVersion = (): string | null => null;
