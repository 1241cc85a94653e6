/** A phone's field of several lines grows with its text by itself. */
export const fitToText = (_field: unknown): void => {};
