import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { MapJson } from '../practiceItems';

export type Language = 'en' | 'it';

/**
 * One file of this folder: `name.language.md`. It begins with a title and the beginnings of the words that ask for
 * it; after a line of dashes comes the answer, and after `--- cards`, `--- quiz` and `--- map` what can be practised.
 */
export interface WrittenAnswer {
  name: string;
  language: Language;
  title: string;
  /** Folded: small letters without accents. */
  words: string[];
  text: string;
  /** Each is the text of one card or question, ready for an answer block. */
  cards: string[];
  quiz: string[];
  map: MapJson | null;
}

export const writtenAnswers: WrittenAnswer[] = readdirSync(__dirname)
  .filter((file) => file.endsWith('.md'))
  .map((file) => {
    const [name = '', language] = file.split('.');
    return read(name, language as Language, readFileSync(join(__dirname, file), 'utf8'));
  });

export function writtenAnswer(name: string, language: Language): WrittenAnswer {
  const found =
    writtenAnswers.find((answer) => answer.name === name && answer.language === language) ??
    writtenAnswers.find((answer) => answer.name === name);
  if (!found) throw new Error(`There is no written answer "${name}".`);
  return found;
}

function read(name: string, language: Language, file: string): WrittenAnswer {
  const [head = '', text = '', ...parts] = file.split(/^---(?= \w+$|$)/m);
  const part = (wanted: string) =>
    parts
      .find((candidate) => candidate.startsWith(` ${wanted}\n`))
      ?.slice(wanted.length + 2)
      .trim() ?? '';
  const field = (wanted: string) => new RegExp(`^${wanted}:(.*)$`, 'm').exec(head)?.[1]?.trim() ?? '';
  const items = (wanted: string) =>
    part(wanted)
      .split(/\n(?=q:)/)
      .filter(Boolean);
  return {
    name,
    language,
    title: field('title'),
    words: field('words').split(',').map(folded).filter(Boolean),
    text: text.trim(),
    cards: items('cards'),
    quiz: items('quiz'),
    map: readMap(part('map')),
  };
}

/** An outline of three levels: "root: text", "- linking words > branch: text", "  - child: text". */
function readMap(outline: string): MapJson | null {
  const [first, ...lines] = outline.split('\n');
  if (!first) return null;
  const node = (line: string) => {
    const [label = '', ...text] = line.split(': ');
    return { label: label.trim(), text: text.join(': ').trim() };
  };
  const root = node(first);
  const map: MapJson = { title: root.label, root, branches: [] };
  for (const line of lines.filter(Boolean)) {
    if (line.startsWith('  - ')) {
      map.branches.at(-1)?.children?.push(node(line.slice(4)));
    } else {
      const [link = '', branch = ''] = line.slice(2).split(' > ');
      map.branches.push({ ...node(branch), link: link.trim(), children: [] });
    }
  }
  return map;
}

export function folded(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim();
}
