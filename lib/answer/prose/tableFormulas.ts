import type MarkdownIt from 'markdown-it';
import { matchesOutsideCode } from '../code/codeRanges';
import { MATH_RE } from '../formulas/mathText';

/** Stands for a formula's bar while tables are cut into cells. No answer holds it. */
const BAR = '\ue07c';

const FORMULA = new RegExp(MATH_RE.source, 'g');

function hideBars(text: string): string {
  let hidden = '';
  let done = 0;
  for (const { 0: formula, index } of matchesOutsideCode(text, FORMULA)) {
    // A bar with a backslash ends no cell as it is.
    hidden += text.slice(done, index) + formula.replace(/(?<!\\)\|/g, BAR);
    done = index + formula.length;
  }
  return hidden + text.slice(done);
}

/** Keeps |x| and P(A|B) in one cell of a table. */
export function tableFormulaPlugin({ core }: MarkdownIt): void {
  core.ruler.before('block', 'hide_formula_bars', (state) => {
    if (state.src.includes('|') && state.src.includes('$')) state.src = hideBars(state.src);
  });
  core.ruler.after('block', 'show_formula_bars', ({ tokens }) => {
    for (const token of tokens) token.content = token.content.replaceAll(BAR, '|');
  });
}
