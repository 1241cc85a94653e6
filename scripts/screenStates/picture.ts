import type { Page } from '@playwright/test';
import type { Backend } from '../../dev-backend';

export interface Picture {
  name: string;
  path: string;
  /** The student who is signed in; nobody when left out. */
  student?: 'demo';
  /** What happens before the picture is taken: a menu opened, a field filled. */
  before?: (page: Page, backend: Backend) => Promise<void>;
}
