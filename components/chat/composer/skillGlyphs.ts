import type { GlyphName } from '@/components/controls/Glyph';
import type { Skill } from '@/lib/chat/composer/skills';

export const SKILL_GLYPH: Readonly<Record<Skill, GlyphName>> = {
  balanced: 'scales',
  socratic: 'question-bubble',
  step_by_step: 'numbered-list',
  quick: 'zap',
  oral_exam: 'board',
  simple: 'light-bulb',
  homework_check: 'clipboard-check',
};
