import { parseNotionStatus } from '@/lib/connectors/online/notionReplies';
import type { AnswerExport, SavedExport } from './answers';
import type { ConnectVariant } from './google';
import { isObject } from './replyBody';
import { authedRequest } from './requests';

/** A page under which answers may be saved. */
export interface NotionPage {
  id: string;
  /** Empty for a page without a title. */
  title: string;
  /** An emoji. */
  icon: string | null;
}

export const getNotionStatus = async () => parseNotionStatus(await authedRequest('/notion/status'));

/** Resolves with the address of Notion's consent page. */
export async function startNotionConnect(variant: ConnectVariant, challenge: string): Promise<string> {
  const reply = await authedRequest<{ url: string }>('/notion/connect', {
    method: 'POST',
    body: { variant, challenge },
  });
  return reply.url;
}

export const finishNotionConnect = async (code: string, state: string, verifier: string) =>
  parseNotionStatus(
    await authedRequest('/notion/finish', { method: 'POST', body: { code, state, verifier } }),
  );

export async function getNotionPages(): Promise<NotionPage[]> {
  const reply = await authedRequest('/notion/pages');
  const pages: unknown[] = isObject(reply) && Array.isArray(reply.pages) ? reply.pages : [];
  return pages.flatMap((page) => {
    if (!isObject(page) || typeof page.id !== 'string' || page.id === '') return [];
    return {
      id: page.id,
      title: typeof page.title === 'string' ? page.title : '',
      icon: typeof page.icon === 'string' ? page.icon : null,
    };
  });
}

export async function disconnectNotion(): Promise<void> {
  await authedRequest('/notion/disconnect', { method: 'POST' });
}

export const saveToNotion = (answer: AnswerExport & { parent_page_id: string }) =>
  authedRequest<SavedExport>('/notion/save', { method: 'POST', body: answer });
