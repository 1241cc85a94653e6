import type { Topic } from '@/lib/backend/topics';

/** What the chat's route gives the chat that it shows. The same object for as long as nothing in it changes. */
export interface ChatShell {
  goBack: () => void;
  /** The lesson from whose study page the chat was opened. */
  fromRecordingId: number | null;
  /** The chat's subject, as far as it is known. */
  subjectLabel: string | null;
  subjectName: string | null;
  subjectColour: string | null;
  /** A wide window: the panels stand beside the chat. */
  panelDocked: boolean;
  panelShown: boolean;
  /** Null while there is none to open. */
  openPanel: (() => void) | null;
  /** Points between the sides of what the chat is drawn in. */
  columnWidth: number;
  /** A sheet of the chat's own lies over it: the panels take no swipes then. */
  onEdgeBlocked: (blocked: boolean) => void;
  /** Filled by the chat. */
  actions: { current: ChatActions | null };
  onTopicCreated: (topic: Topic) => void;
  onThreadShown: (topicId: number, conversationId: number) => void;
  onTopicWritten: (topicId: number) => void;
}

export interface ChatActions {
  startNewChat: () => void;
  isEmpty: () => boolean;
}
