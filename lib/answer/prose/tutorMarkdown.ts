import type MarkdownIt from 'markdown-it';
import { MATH_RE } from '../formulas/mathText';

/** Stands for a bar of code or a formula while tables are cut into cells. No answer holds it. */
const BAR = '\ue07c';

const CODE_OR_FORMULA = new RegExp(`(?<!\`)(\`+)(?!\`).+?(?<!\`)\\1(?!\`)|${MATH_RE.source}`, 'g');
/** One with a backslash ends no cell as it is. */
const BARE_BAR = /(?<!\\)\|/g;

/** Markdown has no other way to break a line within a cell. */
const BREAK_TAG = /<br ?\/?> */iy;

/** In "** Title:** text" the blank would keep the marks from being any. */
const LOOSE_BOLD = /^\*\* +(?=[^*\n]+\*\*)/gm;

/**
 * What tutors write and markdown reads otherwise. In tables |x|, P(A|B) and `a || b` stay in one cell, and a tag breaks
 * its lines.
 */
export function tutorMarkdownPlugin({ core, inline }: MarkdownIt): void {
  core.ruler.before('block', 'hide_bars', (state) => {
    if (!state.src.includes('|')) return;
    state.src = state.src.replace(CODE_OR_FORMULA, (part) => part.replace(BARE_BAR, BAR));
  });
  core.ruler.after('block', 'show_bars', ({ tokens }) => {
    for (const token of tokens) token.content = token.content.replaceAll(BAR, '|');
  });
  core.ruler.after('block', 'loose_bold', ({ tokens }) => {
    for (const token of tokens) {
      if (token.type === 'inline') token.content = token.content.replace(LOOSE_BOLD, '**');
    }
  });
  inline.ruler.before('html_inline', 'break_tag', (state, silent) => {
    BREAK_TAG.lastIndex = state.pos;
    if (!BREAK_TAG.test(state.src)) return false;
    if (!silent) state.push('hardbreak', 'br', 0);
    state.pos = BREAK_TAG.lastIndex;
    return true;
  });
}
