import type { NotificationPermission, Notifications } from './types';

export type { ForegroundPresentation, NotificationContent, NotificationPermission } from './types';

/** A browser can't ring at a later time by itself, so there is nothing to ask the student for. */
const NEVER: NotificationPermission = { granted: false, status: 'denied', canAskAgain: false };

export const notifications: Notifications = {
  permission: async () => NEVER,
  askPermission: async () => NEVER,
  presentInApp() {},
  async createChannel() {},
  async schedule() {
    throw new Error('Browsers have no scheduled notifications.');
  },
  async cancel() {},
  async cancelAll() {},
};
