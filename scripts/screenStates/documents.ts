import { attachSome, openAttachMenu, readAboutFailedPhoto, sendSome } from './attachmentStates';
import { failPdf, readPdf, shareMixed, sharePhotos } from './documentStates';
import type { Picture } from './picture';

export const DOCUMENTS: readonly Picture[] = [
  { name: 'chat-attach-menu', path: '/library', student: 'demo', before: openAttachMenu },
  { name: 'chat-attachments', path: '/library', student: 'demo', before: attachSome },
  { name: 'chat-attachment-failed', path: '/library', student: 'demo', before: readAboutFailedPhoto },
  { name: 'chat-attachments-sent', path: '/library', student: 'demo', before: sendSome },
  { name: 'pdf', path: '/library', student: 'demo', before: readPdf },
  { name: 'pdf-failed', path: '/library', student: 'demo', before: failPdf },
  { name: 'share-photos', path: '/library', student: 'demo', before: sharePhotos },
  { name: 'share-mixed', path: '/library', student: 'demo', before: shareMixed },
];
