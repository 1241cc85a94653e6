import type { MarkdownNode } from './markdownTree';
import { MATH_TOKEN } from './mathMarkdown';

function rawText({ type, content = '', children }: MarkdownNode): string {
  if (type === MATH_TOKEN) return `$${content.trim()}$`;
  if (type === 'softbreak' || type === 'hardbreak') return ' ';
  return children ? children.map(rawText).join('') : content;
}

/** The text of an element, with its formulas as TeX: what a student asks about when holding it. */
export const passageText = (node: MarkdownNode): string =>
  rawText(node)
    .replace(/[ \t]+/g, ' ')
    .trim();
