import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { useChat } from '../ChatContext';
import { useAttachments } from './AttachmentsProvider';

/** Brings in what the student has shared from another app into this chat. */
export function SharedIntoChat() {
  const chat = useChat();
  const { attachments } = useAttachments();
  const { shareToken } = useLocalSearchParams<{ shareToken?: string }>();
  useEffect(() => {
    if (!shareToken) return;
    let gone = false;
    let stop = () => {};
    import('@/lib/chat/attachments/sharedIntoChat').then(
      ({ takeSharedInto }) => {
        if (!gone) stop = takeSharedInto(chat, attachments, shareToken);
      },
      () => {}, // a phone has the code with the app
    );
    return () => {
      gone = true;
      stop();
    };
  }, [chat, attachments, shareToken]);
  return null;
}
