/** The small line under a row's title: "PDF · 12 pages · 5 Mar". Parts that say nothing are left out. */
export const metaLine = (...parts: readonly (string | null | undefined)[]): string =>
  parts.filter(Boolean).join(' · ');
