import { canOpenPlayback, type RecorderCellState } from '../parts/recorderCell';
import { type MenuItem, menuItem } from './menuItem';

type RecordingMenuKey = 'rename' | 'addToTopic' | 'share' | 'shareAudio' | 'shareTranscript' | 'delete';
export type RecordingMenuItem = MenuItem<RecordingMenuKey>;

const RENAME = menuItem('rename', 'common.rename', 'edit-3');
const ADD_TO_TOPIC = menuItem('addToTopic', 'studypage.add_to_topic', 'folder');
const SHARE = menuItem('share', 'share.share', 'share');
const SHARE_AUDIO = menuItem('shareAudio', 'share.audio', 'share');
const SHARE_TRANSCRIPT = menuItem('shareTranscript', 'share.transcript', 'file-text');
const DELETE = menuItem('delete', 'rec.menu_delete', 'trash-2', true);

const RECORDING_ROW_MENU_ITEMS: readonly RecordingMenuItem[] = [RENAME, ADD_TO_TOPIC, DELETE];

export function recordingRowMenu(row: {
  share: boolean;
  hasTranscript: boolean;
}): readonly RecordingMenuItem[] {
  if (!row.share) return RECORDING_ROW_MENU_ITEMS;
  const sharing = row.hasTranscript ? [SHARE_AUDIO, SHARE_TRANSCRIPT] : [SHARE];
  return [RENAME, ADD_TO_TOPIC, ...sharing, DELETE];
}

interface RecordingMenuActions {
  rename(): void;
  addToTopic(): void;
  trash(): void;
  shareAudio(): void;
  shareTranscript(): void;
}

export function runRecordingRowMenuItem(
  index: number,
  actions: RecordingMenuActions,
  items: readonly RecordingMenuItem[],
): void {
  const key = items[index]?.key;
  if (!key) return;
  if (key === 'delete') actions.trash();
  else if (key === 'share') actions.shareAudio();
  else actions[key]();
}

/** What can be done with a row now. */
export interface RecordingDoors {
  playable: boolean;
  menu: boolean;
  longPress: boolean;
}

export function recordingRowDoors(row: {
  status: string;
  cellState: RecorderCellState;
  /** Something else keeps the recorder from playing. */
  busy: boolean;
  /** A lesson is being recorded. */
  recording: boolean;
  /** The row's sound is being looked for. */
  loading: boolean;
  /** The row is being renamed or deleted. */
  pending: boolean;
}): RecordingDoors {
  const playable = row.status === 'ready' && canOpenPlayback(row.cellState) && !row.busy;
  const menu = !row.recording && !row.loading && !row.pending;
  return { playable, menu, longPress: menu && playable };
}
