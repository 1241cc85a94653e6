import type { BrowserContext } from '@playwright/test';
import type { Backend } from '../dev-backend';

/** Opens the app as a student who signed in on this device before. */
export async function signedIn(context: BrowserContext, backend: Backend, email: string): Promise<void> {
  const session = backend.signIn(email);
  const stored = {
    quolo_token: session.access_token,
    quolo_supabase_refresh_token: session.refresh_token,
    quolo_account: backend.student(email).account.id,
  };
  await context.addInitScript((values) => {
    // Once for each browser context: what the app does with its session afterwards stands.
    if (localStorage.getItem('signed-in-before')) return;
    localStorage.setItem('signed-in-before', '1');
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  }, stored);
}
