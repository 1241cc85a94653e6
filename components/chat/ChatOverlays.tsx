import type { ReactNode } from 'react';
import { AttachmentsProvider } from './attachments/AttachmentsProvider';
import { SharedIntoChat } from './attachments/SharedIntoChat';
import { RepliesProvider } from './rows/Replies';

/** Stands around the whole chat: the menus, forms and pictures that its rows and its composer open lie over all of it. */
export const ChatOverlays = ({ children }: { children: ReactNode }) => (
  <RepliesProvider>
    <AttachmentsProvider>
      {children}
      <SharedIntoChat />
    </AttachmentsProvider>
  </RepliesProvider>
);
