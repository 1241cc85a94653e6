export { redirectSystemPath } from '@/lib/documents/shareLink';
