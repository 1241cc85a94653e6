import { Index } from '@/components/start/Index';

export default Index;
