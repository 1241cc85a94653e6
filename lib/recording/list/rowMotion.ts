/** How long a row of a list takes to open, close or move. */
export const ROW_MOTION_MS = 250;
/** How long a row that leaves takes to fade. */
export const ROW_FADE_OUT_MS = 150;
