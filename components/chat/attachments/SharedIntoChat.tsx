import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { takeSharedInto } from '@/lib/chat/attachments/sharedIntoChat';
import { useChat } from '../ChatContext';

/** Brings in what the student has shared from another app into this chat. */
export function SharedIntoChat() {
  const chat = useChat();
  const { shareToken } = useLocalSearchParams<{ shareToken?: string }>();
  useEffect(() => (shareToken ? takeSharedInto(chat, shareToken) : undefined), [chat, shareToken]);
  return null;
}
