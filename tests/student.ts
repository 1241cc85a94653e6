import { test as base } from '@playwright/test';
import { type Backend, startBackend } from '../dev-backend';
import { type WorkletFault, watchWorklets } from './worklets';

export { expect } from '@playwright/test';

/** Where the app comes from: the built site, or the address of a running bundler. */
const SITE = process.env.QUOLO_SITE ?? 'dist/web';

/** A student with the app in front of them, and online services of their own behind it. */
export const test = base.extend<{ backend: Backend; workletFaults: WorkletFault[] }>({
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads the names of what a fixture needs from here
  backend: async ({}, use) => {
    const backend = await startBackend({ port: 0, site: SITE });
    await use(backend);
    await backend.close();
  },
  baseURL: async ({ backend }, use) => use(backend.url),
  workletFaults: [
    async ({ page }, use) => {
      const faults = await watchWorklets(page);
      await use(faults);
      base.expect(faults, 'functions that would fail on a phone').toEqual([]);
    },
    { auto: true },
  ],
});
