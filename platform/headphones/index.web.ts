/** Browsers on phones pause by themselves. */
export const onHeadphonesGone = (_listener: () => void): void => {};
