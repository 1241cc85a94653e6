export const preferredLanguages = (): string[] => [...navigator.languages];

export function region(): string | null {
  try {
    return new Intl.Locale(navigator.languages[0] ?? '').region ?? null;
  } catch {
    return null; // no language set
  }
}
