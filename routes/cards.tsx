import { ComingScreen } from '@/components/start/ComingScreen';

export default function CardsRoute() {
  return <ComingScreen title="notebook.create_flashcards" />;
}
