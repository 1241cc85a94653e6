import { copyChunks } from '@/lib/answer/copyText';
import { copy } from '@/platform/clipboard';
import { replyHtml } from './replyHtml';

/** Copies an answer, formatted where that works. Fails only when not even its plain text could be copied. */
export async function copyReply(answer: string): Promise<void> {
  const chunks = copyChunks(answer);
  const plain = chunks.map(({ text }) => text).join('');
  try {
    const html = replyHtml(chunks);
    if (html !== null) {
      await copy(plain, html);
      return;
    }
  } catch {
    // The plain text is as good as it gets.
  }
  await copy(plain);
}
