import { objectOf, textOrNull } from '@/lib/backend/replyFields';

export interface NotionStatus {
  /** The backend offers Notion. */
  enabled: boolean;
  /** The account has a working grant. */
  connected: boolean;
  /** The grant was removed or has expired. */
  needs_reconnect: boolean;
  workspace_name: string | null;
  /** The page that an answer was last saved under. */
  save_parent_id: string | null;
}

export function parseNotionStatus(reply: unknown): NotionStatus | null {
  const status = objectOf(reply);
  if (typeof status?.enabled !== 'boolean' || typeof status.connected !== 'boolean') return null;
  return {
    enabled: status.enabled,
    connected: status.connected,
    needs_reconnect: status.needs_reconnect === true,
    workspace_name: textOrNull(status.workspace_name),
    save_parent_id: textOrNull(status.save_parent_id),
  };
}
