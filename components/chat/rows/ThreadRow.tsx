import { t } from '@/i18n';
import { showsNothingYet } from '@/lib/answer/prose/streamingText';
import type { ChatRow } from '@/lib/chat/thread/thread';
import { LessonRow } from '../recording/LessonRow';
import { AnswerRow } from './AnswerRow';
import { MapRow } from './MapRow';
import { NoticeRow } from './NoticeRow';
import { SentRow } from './SentRow';
import { SummaryRow } from './SummaryRow';
import { TypingDots } from './TypingDots';
import { useRowNews } from './useRowNews';

/** The view that stands for a row. */
export function ThreadRow({ row, redoable }: { row: ChatRow; redoable: boolean }) {
  useRowNews(row);
  const { role, text, streaming, reading, looking, recording, summary, map } = row;
  if (recording !== undefined) return <LessonRow recording={recording} />;
  if (role === 'error') return <NoticeRow row={row} />;
  if (role === 'user') return <SentRow row={row} />;
  if (summary) return <SummaryRow row={row} summary={summary} />;
  if (map) return <MapRow row={row} map={map} />;
  if (streaming && showsNothingYet(text)) {
    return <TypingDots label={reading ? t('chat.reading_file') : looking} />;
  }
  // Cards of which there is no text.
  if (text === '') return null;
  return <AnswerRow row={row} redoable={redoable} />;
}
