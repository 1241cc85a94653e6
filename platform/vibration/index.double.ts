/** The lengths of all vibrations so far, for tests. */
export const vibrations: number[] = [];

export const vibrate = (ms: number): void => void vibrations.push(ms);
