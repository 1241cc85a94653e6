import { t } from '@/i18n';
import { mapFailureLine } from '@/lib/backend/fileReading';
import { showAlert } from '@/lib/controls/dialogs';
import { type MapState, mapWorking } from './conceptMap';

/** The items whose map was last seen in the making. */
const beingMade = new Set<number>();

/**
 * Whoever reads a map passes on what it read. When a new version fails, the old map stays, and looks like the new one:
 * the student is told, once.
 */
export function noteMapReading(
  { itemId, status, failure }: Pick<MapState, 'itemId' | 'status' | 'failure'>,
  hasMap: boolean,
): void {
  if (mapWorking(status)) beingMade.add(itemId);
  else if (beingMade.delete(itemId) && status === 'failed' && hasMap) {
    showAlert(t('map.failed'), failure ? mapFailureLine(failure) : undefined);
  }
}
