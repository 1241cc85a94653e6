import type { DocumentKind } from '@/lib/backend/materials';

export const DOCUMENT_MIME: Readonly<Record<DocumentKind, string>> = {
  pdf: 'application/pdf',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  odt: 'application/vnd.oasis.opendocument.text',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  ods: 'application/vnd.oasis.opendocument.spreadsheet',
};

export const DOCUMENT_KINDS = Object.keys(DOCUMENT_MIME) as readonly DocumentKind[];

/** The kind that a MIME type names, whatever its case and parameters. */
export function kindOfMime(mime: string | null | undefined): DocumentKind | null {
  const type = mime?.split(';', 1)[0]?.trim().toLowerCase();
  return DOCUMENT_KINDS.find((kind) => DOCUMENT_MIME[kind] === type) ?? null;
}
