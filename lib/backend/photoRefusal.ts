import { t } from '@/i18n';

function detailOf(body: string): Record<string, unknown> | null {
  try {
    const detail = (JSON.parse(body) as { detail?: unknown } | null)?.detail;
    return typeof detail === 'object' && detail !== null ? (detail as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

/** Words for a refused photo or message of photos; null when the reply refuses something else. */
export function photoRefusalMessage(status: number, body: string): string | null {
  const detail = status === 422 ? detailOf(body) : null;
  if (!detail) return null;
  const { code, limit, left } = detail;
  if (code === 'chat_upload_limit' && typeof limit === 'number') {
    return typeof left === 'number' && left > 0
      ? t('uploads.chat_left', { count: left, limit })
      : t('uploads.chat_full', { limit });
  }
  if (code === 'photo_too_large') return t('api.photo_too_large');
  if (code === 'message_too_large') return t('api.message_too_large');
  return null;
}
