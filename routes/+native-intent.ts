export { redirectSystemPath } from '@/lib/start/outsideLinks';
