import { t } from '@/i18n';

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The fields of a reply whose text is a JSON object. Anything else, a proxy's HTML page for one, has none. */
export function fieldsOf(text: string): Record<string, unknown> {
  try {
    const body: unknown = JSON.parse(text);
    return isObject(body) ? body : {};
  } catch {
    return {};
  }
}

/** The backend's own words for a refusal, or the bare facts when it gave none. */
export function refusalMessage(status: number, text: string): string {
  const { detail } = fieldsOf(text);
  return typeof detail === 'string' && detail !== '' ? detail : t('api.request_failed', { status, text });
}
