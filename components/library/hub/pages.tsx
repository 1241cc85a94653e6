import type { ComponentType } from 'react';
import type { CatalogueKey } from '@/i18n';
import type { HubPage } from '@/lib/library/hub';
import { ComingPage } from './ComingPage';

const coming = (page: HubPage, title: CatalogueKey) => async () => () => (
  <ComingPage page={page} title={title} />
);

/** The screens beside the library, by their place in the hub. Their routes load the same ones. */
export const HUB_PAGES: Readonly<Record<HubPage, () => Promise<ComponentType>>> = {
  schedule: () => import('@/components/schedule/Schedule').then((m) => m.Schedule),
  recordings: coming('recordings', 'recs.title'),
  timer: () => import('@/components/timer/Timer').then((m) => m.Timer),
};
