import { t } from '@/i18n';
import { ACCOUNT_KEYS, readForAccount, writeForAccount } from '@/lib/account/accountStorage';
import { onAccountChange } from '@/lib/account/activeAccount';
import { mapFailureLine } from '@/lib/backend/fileReading';
import { showAlert } from '@/lib/controls/dialogs';
import { type MapState, mapWorking } from './conceptMap';

/** Maps in the making that are remembered at most: one that was deleted meanwhile never ends. */
const MOST_REMEMBERED = 20;

/** The items whose map was last seen in the making. They are stored, as the app may be closed until it is made. */
let beingMade: Promise<Set<number>> | null = null;
onAccountChange(() => {
  beingMade = null;
});

async function readStored(): Promise<Set<number>> {
  try {
    const stored: unknown = JSON.parse((await readForAccount(ACCOUNT_KEYS.mapsInTheMaking)) ?? '[]');
    return new Set(Array.isArray(stored) ? stored.filter(Number.isInteger) : []);
  } catch {
    return new Set();
  }
}

/**
 * Whoever reads a map passes on what it read. When a new version fails, the old map stays, and looks like the new one:
 * the student is told, once.
 */
export async function noteMapReading(
  { itemId, status, failure }: Pick<MapState, 'itemId' | 'status' | 'failure'>,
  hasMap: boolean,
): Promise<void> {
  beingMade ??= readStored();
  const its = beingMade;
  const items = await its;
  // Another student has come meanwhile.
  if (its !== beingMade || items.has(itemId) === mapWorking(status)) return;
  if (mapWorking(status)) items.add(itemId);
  else items.delete(itemId);
  const stored = JSON.stringify([...items].slice(-MOST_REMEMBERED));
  // Without it the failure is told all the same, unless the app ends first.
  writeForAccount(ACCOUNT_KEYS.mapsInTheMaking, stored).catch(() => {});
  if (status === 'failed' && hasMap) {
    showAlert(t('map.failed'), failure ? mapFailureLine(failure) : undefined);
  }
}
