import type { ReactNode } from 'react';
import { useStore } from '@/components/controls/useStore';
import { SpokenLineHold, spokenLabel } from '@/components/voice/SpokenMarks';
import { t } from '@/i18n';
import { noteAccount } from '@/lib/account/activeAccount';
import { deleteSpokenMessage } from '@/lib/backend/threads';
import type { OpenChat } from '@/lib/chat/openChat';
import { type ChatRow, describeError } from '@/lib/chat/thread/thread';
import { showAlert } from '@/lib/controls/dialogs';
import { deletableSpokenId, withoutSpokenLine } from '@/lib/voice/spokenRows';
import { useChat } from '../ChatContext';

async function deleteLine({ rows }: OpenChat, conversationId: number, messageId: number): Promise<void> {
  const sameAccount = noteAccount();
  try {
    await deleteSpokenMessage(conversationId, messageId);
    rows.set((present) => withoutSpokenLine(present, messageId));
  } catch (error) {
    if (sameAccount()) showAlert(t('spoken.delete_failed'), describeError(error));
  }
}

interface SpokenLineProps {
  row: ChatRow;
  /** What marks the line as a spoken one. */
  children: ReactNode;
}

/** Lets the student delete a spoken line that the backend keeps. */
export function SpokenLine({ row, children }: SpokenLineProps) {
  const chat = useChat();
  const conversationId = useStore(chat.thread.id);
  const messageId = deletableSpokenId(row);
  const confirm =
    messageId === null || conversationId === null
      ? undefined
      : () =>
          showAlert(t('spoken.delete_title'), t('spoken.delete_message'), [
            { text: t('common.cancel'), style: 'cancel' },
            {
              text: t('common.delete'),
              style: 'destructive',
              onPress: () => void deleteLine(chat, conversationId, messageId),
            },
          ]);
  return (
    <SpokenLineHold onDelete={confirm} label={spokenLabel(row)} side={row.role === 'user' ? 'me' : 'quolo'}>
      {children}
    </SpokenLineHold>
  );
}
