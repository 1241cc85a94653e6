import { t } from '@/i18n';
import { itemKind } from './practice';

/** A row of a menu that a "more" button opens. */
export interface RowMenuItem {
  label: string;
  icon: 'edit-2' | 'trash-2' | 'message-circle';
  destructive?: true;
}

const deleteRow = (label: string): RowMenuItem => ({ label, icon: 'trash-2', destructive: true });

export const CHAT_ROW_MENU = (): readonly RowMenuItem[] => [
  { label: t('common.rename'), icon: 'edit-2' },
  deleteRow(t('hub.delete_chat')),
];
export const CHAT_MENU_RENAME = 0;
export const CHAT_MENU_DELETE = 1;

export const MATERIAL_ROW_MENU = (): readonly RowMenuItem[] => [deleteRow(t('hub.delete_material'))];
export const MATERIAL_MENU_DELETE = 0;

export const PRACTICE_ROW_MENU = (): readonly RowMenuItem[] => [
  { label: t('notebook.show_in_chat'), icon: 'message-circle' },
];
export const PRACTICE_MENU_SHOW = 0;

export const AUDIO_ROW_MENU = (): readonly RowMenuItem[] => [deleteRow(t('summary.delete'))];
export const AUDIO_MENU_DELETE = 0;

/** The menu of something that was made in the notebook. */
export const madeRowMenu = (item: { kind: string } | null): readonly RowMenuItem[] =>
  item && itemKind(item) === 'audio' ? AUDIO_ROW_MENU() : [deleteRow(t('common.delete'))];
