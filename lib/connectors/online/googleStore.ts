import { getGoogleStatus } from '@/lib/backend/google';
import type { GoogleStatus } from './googleReplies';
import { createStatusStore, type StatusStore } from './statusStore';

const held = createStatusStore(getGoogleStatus);

/** What the account may use of Google's services. */
export const googleStore: StatusStore<GoogleStatus> = {
  ...held,
  /** A reply that could not be read says nothing. */
  set(status) {
    if (status) held.set(status);
  },
};
