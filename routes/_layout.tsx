import { RootLayout } from '@/components/start/RootLayout';

export default RootLayout;
