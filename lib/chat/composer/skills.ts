import { t } from '@/i18n';

/** How the tutor teaches in one chat, in the order in which the ways are offered. */
export const SKILLS = [
  'balanced',
  'socratic',
  'step_by_step',
  'quick',
  'oral_exam',
  'simple',
  'homework_check',
] as const;
export type Skill = (typeof SKILLS)[number];

export const DEFAULT_SKILL: Skill = 'balanced';

export const readSkill = (stored: unknown): Skill =>
  SKILLS.find((skill) => skill === stored) ?? DEFAULT_SKILL;

export const isSkillOn = (skill: Skill): boolean => skill !== DEFAULT_SKILL;

export const skillLabel = (skill: Skill): string => t(`skills.${skill}`);

export const skillChipLabel = (skill: Skill): string =>
  isSkillOn(skill) ? skillLabel(skill) : t('skills.title');

export const skillButtonLabel = (skill: Skill): string =>
  t('skills.button_a11y', { name: skillLabel(skill) });

export interface SkillRow {
  skill: Skill;
  label: string;
  description: string;
  selected: boolean;
}

export const skillRows = (current: Skill): SkillRow[] =>
  SKILLS.map((skill) => ({
    skill,
    label: skillLabel(skill),
    description: t(`skills.${skill}_desc`),
    selected: skill === current,
  }));

/** The composer has a button for the skill once the chip has gone. */
export const composerSkillControl = (isNewChat: boolean): boolean => !isNewChat;
