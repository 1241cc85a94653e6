/** Phones' browsers can; those of desks have nothing to shake. */
export const vibrate = (ms: number): void => void navigator.vibrate?.(ms);
