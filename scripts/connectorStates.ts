import type { Page } from '@playwright/test';
import { type Backend, DEMO_EMAIL } from '../dev-backend';
import { connectionsOf, type ServiceName } from '../dev-backend/connections';
import { withPhoneCalendars } from '../tests/phoneCalendars';

/** How the connectors of a picture stand, before its page is loaded anew. */

type State = 'connected' | 'lost';

export const connected =
  (services: Partial<Record<ServiceName, State>>) => async (page: Page, backend: Backend) => {
    const connections = connectionsOf(backend.student(DEMO_EMAIL));
    connections.coursesOn = ['maths-3b', 'biology-3b'];
    for (const [service, state] of Object.entries(services) as [ServiceName, State][]) {
      connections[service] = { connected: state === 'connected', needs_reconnect: state === 'lost' };
    }
    await withPhoneCalendars(page);
    await page.reload();
    await page.getByRole('heading').first().waitFor();
    await page.waitForTimeout(1000); // the lists arrive
  };

/** The phone's own calendars, with one of them switched on. */
export async function phoneConnected(page: Page, backend: Backend): Promise<void> {
  await connected({ calendar: 'connected' })(page, backend);
  await page.getByRole('button', { name: /^(Connect|Collega) Calendar/ }).click();
  await page.getByRole('switch', { name: 'Home' }).click();
}
