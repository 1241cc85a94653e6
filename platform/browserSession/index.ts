import { openAuthSessionAsync } from 'expo-web-browser';

/**
 * Shows a page of another service in the browser inside the app until it leads back to a link that begins with
 * `returnLink`. Resolves with that link, or with null when the student closed the page.
 */
export async function openUntilReturn(address: string, returnLink: string): Promise<string | null> {
  const end = await openAuthSessionAsync(address, returnLink);
  return end.type === 'success' ? end.url : null;
}
