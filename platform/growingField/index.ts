/** A phone's field of several lines grows with its text by itself. */
export const fitToText = (_field: unknown): void => {};

/** Phones take the new text with everything else that is drawn. */
export const emptyField = (_field: unknown): void => {};
