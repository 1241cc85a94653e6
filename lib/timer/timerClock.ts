const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Whole seconds as minutes and seconds: "25:00", "100:00". */
export const fmt = (seconds: number): string =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
