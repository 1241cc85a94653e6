/** Scroll bars and form controls of the page follow this. */
export function overrideAppearance(scheme: 'light' | 'dark' | 'unspecified'): void {
  document.documentElement.style.colorScheme = scheme === 'unspecified' ? 'light dark' : scheme;
}
