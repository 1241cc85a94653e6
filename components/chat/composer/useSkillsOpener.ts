import { dismissKeyboard } from '@/platform/keyboard';
import { useChat } from '../ChatContext';

/** What a press on the skills does. */
export function useSkillsOpener(): () => void {
  const { openSkills } = useChat();
  return () => {
    dismissKeyboard();
    void openSkills();
  };
}
