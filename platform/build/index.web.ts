/** A page is always the newest build. */
export const buildNumber = (): number | null => null;

export const runsInSandboxClient = (): boolean => false;
