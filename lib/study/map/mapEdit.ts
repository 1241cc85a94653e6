import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { ApiError } from '@/lib/backend/errors';
import { editMapItem, type MapEdit } from '@/lib/backend/practice';
import { showAlert } from '@/lib/controls/dialogs';
import { type MapState, type MapStyle, mapStateOf, type NodePlace } from './conceptMap';

/** What a student writes about a concept. */
export interface NodeFields {
  label: string;
  /** The words on the line to a branch. */
  link: string;
  /** The explanation. */
  text: string;
}

/** Only the branches of a concept map have words on their lines. */
export const hasLink = (place: NodePlace, style: MapStyle): place is NodePlace & { kind: 'branch' } =>
  place.kind === 'branch' && style !== 'mind';

export const nodeFields = (place: NodePlace, style: MapStyle): NodeFields => ({
  label: place.node.label,
  link: hasLink(place, style) ? place.node.link : '',
  text: place.node.text,
});

/** What to send after the fields were filled in; null when nothing is different. */
export function mapEdit(place: NodePlace, style: MapStyle, written: NodeFields): MapEdit | null {
  const before = nodeFields(place, style);
  const changes: Partial<NodeFields> = {};
  for (const field of ['label', 'text', 'link'] as const) {
    if (field === 'link' && !hasLink(place, style)) continue;
    const after = written[field].trim();
    if (after !== before[field]) changes[field] = after;
  }
  return Object.keys(changes).length > 0 ? { node: place.node.id, ...changes } : null;
}

/** The map after the change; null when it was refused, which the student has been told. */
export async function saveMapEdit(itemId: number, edit: MapEdit): Promise<MapState | null> {
  const sameAccount = noteAccount();
  try {
    return mapStateOf(await editMapItem(itemId, edit));
  } catch (failure) {
    const status = failure instanceof ApiError ? failure.status : null;
    if (sameAccount())
      showAlert(t(status === 422 ? 'map.edit_refused' : status === 409 ? 'map.edit_busy' : 'map.failed'));
    return null;
  }
}
