import { authedRequest, type UploadTicket } from './requests';

/** A photo that is to go with a chat message. */
export async function mintChatAttachment(
  mime: string,
  width: number,
  height: number,
): Promise<UploadTicket<{ id: number }>> {
  const reply = await authedRequest<{ id: number; upload_url: string }>('/chat/attachments', {
    method: 'POST',
    body: { mime, width, height },
  });
  return { id: reply.id, uploadUrl: reply.upload_url };
}

/** Lets a document of the topic go with a chat message. */
export const attachChatDocument = (topicId: number, resourceId: number) =>
  authedRequest<{ id: number }>('/chat/attachments', {
    method: 'POST',
    body: { topic_id: topicId, resource_id: resourceId },
  });

export const confirmChatAttachment = (attachmentId: number) =>
  authedRequest(`/chat/attachments/${attachmentId}/confirm`, { method: 'POST' });

export async function deleteChatAttachment(attachmentId: number): Promise<void> {
  await authedRequest(`/chat/attachments/${attachmentId}`, { method: 'DELETE' });
}

/** A signed address, to be fetched without a token. */
export async function getChatAttachmentUrl(attachmentId: number): Promise<string> {
  return (await authedRequest<{ url: string }>(`/chat/attachments/${attachmentId}/url`)).url;
}
