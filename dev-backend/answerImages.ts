import type { Calls } from './calls';
import { fieldsOf, filledTextOf } from './requestFields';

/** Pictures that answers may ask for, by their reference without capitals and underscores. */
const PICTURES: Record<string, { file: string; svg: string }> = {
  'leaf cell': {
    file: 'leaf-cell',
    svg: `<rect width="800" height="600" fill="#f3faef"/>
<rect x="60" y="60" width="680" height="480" rx="90" fill="#d9f0cb" stroke="#5a9c44" stroke-width="14"/>
<rect x="170" y="180" width="300" height="240" rx="70" fill="#c4e3f6" stroke="#7fb6d8" stroke-width="5"/>
<circle cx="590" cy="400" r="72" fill="#e6cdeb" stroke="#9b69a8" stroke-width="6"/><circle cx="600" cy="392" r="24" fill="#9b69a8"/>
${[
  [160, 120],
  [330, 115],
  [530, 130],
  [664, 215],
  [230, 480],
  [420, 485],
  [540, 235],
]
  .map(
    ([x, y]) =>
      `<g transform="translate(${x} ${y})"><ellipse rx="56" ry="30" fill="#6fb650" stroke="#3d7c2a" stroke-width="5"/><path d="M-32-9h22M-32 0h22M-32 9h22M8-9h24M8 0h24M8 9h24" stroke="#2f6420" stroke-width="5" stroke-linecap="round"/></g>`,
  )
  .join('')}`,
  },
  'inclined plane': {
    file: 'inclined-plane',
    svg: `<defs><marker id="a" viewBox="0 0 10 10" refX="7" refY="5" markerWidth="5" markerHeight="5" orient="auto-start-reverse"><path d="M0 0 10 5 0 10z" fill="context-stroke"/></marker></defs>
<rect width="800" height="600" fill="#f7f7fb"/>
<path d="M80 500H720L720 130z" fill="#dcdcf2" stroke="#4a4a78" stroke-width="6" stroke-linejoin="round"/>
<g transform="translate(455 283) rotate(-30)"><rect x="-70" y="-92" width="140" height="92" rx="8" fill="#ffb454" stroke="#a86400" stroke-width="6"/></g>
<g fill="none" stroke-width="9" stroke-linecap="round"><path d="M432 243V470" stroke="#d6455d" marker-end="url(#a)"/><path d="M432 243 334 300" stroke="#3d6fe0" marker-end="url(#a)"/><path d="M432 243 530 413" stroke="#2b9a68" marker-end="url(#a)" stroke-dasharray="2 16"/></g>
<g font-family="Georgia,serif" font-style="italic" font-size="42"><text x="386" y="476" fill="#d6455d">P</text><text x="262" y="296" fill="#3d6fe0">P∥</text><text x="548" y="420" fill="#2b9a68">P⊥</text><text x="190" y="488" fill="#4a4a78">α</text></g>`,
  },
};

export const answerImageCalls: Calls = {
  'POST /answer-images/resolve': ({ service, body }) => {
    const wanted = filledTextOf(fieldsOf(body), 'ref', 500)
      .replace(/[\s_]+/g, ' ')
      .toLowerCase();
    const picture = PICTURES[wanted];
    if (!picture) return { status: 'not_found' };
    const url = `${service.url}/files/pictures/${picture.file}.svg`;
    return {
      status: 'ok',
      url,
      author: 'Quolo',
      licence: 'CC0',
      licence_url: 'https://creativecommons.org/publicdomain/zero/1.0/',
      source_url: url,
    };
  },
};

export function drawnPicture(path: string): string | null {
  const picture = Object.values(PICTURES).find(({ file }) => path === `/files/pictures/${file}.svg`);
  return picture
    ? `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600" width="800" height="600">${picture.svg}</svg>`
    : null;
}
