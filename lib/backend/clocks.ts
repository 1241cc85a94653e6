/** The phone's clock may be ahead of the backend's by so much. */
const CLOCK_WINDOW_MS = 60_000;

/** Whether the backend can have got or made something after the phone had asked for it, each by its own clock. */
export const isSince = (madeAt: number, askedAt: number): boolean => madeAt >= askedAt - CLOCK_WINDOW_MS;
