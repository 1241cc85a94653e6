import { Glyph } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';
import { isSkillOn, type Skill } from '@/lib/chat/composer/skills';
import { SKILL_GLYPH } from '../composer/skillGlyphs';

/** Which skill the tutor answers with; a quiet shape while it is the usual one. */
export function SkillMark({ skill }: { skill: Skill }) {
  const { theme } = useTheme();
  return isSkillOn(skill) ? (
    <Glyph name={SKILL_GLYPH[skill]} size={20} color={theme.ACCENT_INK} />
  ) : (
    <Glyph name="hexagon" size={20} color={theme.MODAL_SUBTEXT} />
  );
}
