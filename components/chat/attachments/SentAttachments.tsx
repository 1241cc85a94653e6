import { MessageImages } from '@/components/documents/ChatImages/MessageImages';
import type { ChatRow } from '@/lib/chat/thread/thread';
import { viewDocument } from '@/lib/documents/viewer/viewedDocument';
import { useAttachments } from './AttachmentsProvider';

/** What went with a message. */
export function SentAttachments({ row }: { row: ChatRow }) {
  const { openPicture } = useAttachments();
  return <MessageImages images={row.images ?? []} onOpen={openPicture} onOpenDocument={viewDocument} />;
}
