// Drawn on a square of 24, as lines without a fill.

const circle = (x: number, y: number, radius: number): string =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0`;

function box(x: number, y: number, width: number, height: number, radius: number): string {
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx * radius} ${dy * radius}`;
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  return [
    `M${x + radius} ${y}h${across}`,
    `${corner(1, 1)}v${down}`,
    `${corner(-1, 1)}h${-across}`,
    `${corner(-1, -1)}v${-down}`,
    `${corner(1, -1)}Z`,
  ].join('');
}

const BUBBLE = 'M5.5 4.5h13a2 2 0 0 1 2 2v8.5a2 2 0 0 1-2 2H10l-4.5 3.5V17a2 2 0 0 1-2-2V6.5a2 2 0 0 1 2-2Z';
const SHEET = 'M6.5 3.5H14L18.5 8v10.5a2 2 0 0 1-2 2h-10a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2ZM14 3.5V8h4.5';

export const GLYPH_PATHS = {
  board:
    'M3 4h18M4.5 4v9.5a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2V4M12 15.5V18M8.5 21l3.5-3 3.5 3M8.3 11.5l2.6-2.7 2.1 1.7 2.8-3',
  book: 'M12 6.5C10.4 5.2 8 4.6 3.5 4.7v13.6c4.5-.1 6.9.5 8.5 1.8 1.6-1.3 4-1.9 8.5-1.8V4.7C16 4.6 13.6 5.2 12 6.5Zm0 0v13.6',
  bubble: BUBBLE,
  bubbles:
    'M5 3.8h8.5a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2H8.3L5 15.6v-2.8a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2ZM18.6 8.8h.4a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2v2.7l-3.3-2.7H11.5',
  calendar: `${box(3.5, 5, 17, 15.5, 2.5)}M3.5 10h17M8 3v4M16 3v4M8 14h.01M12 14h.01M16 14h.01M8 17.2h.01M12 17.2h.01`,
  cap: 'M12 4.5l-9.5 5 9.5 5 9.5-5ZM6.5 11.8v4.7c1.6 1.4 3.4 2 5.5 2s3.9-.6 5.5-2v-4.7M21.5 9.5V15',
  check: 'M5 12.8l4.6 4.7L19 7.5',
  checklist: 'M3.5 6.8l1.6 1.6L8 5.2M3.5 16.3l1.6 1.6L8 14.7M11.5 7h9M11.5 16.5h9',
  chevronDown: 'M5.5 9l6.5 6.5L18.5 9',
  chevronLeft: 'M15 5.5L8.5 12l6.5 6.5',
  chevronRight: 'M9 5.5l6.5 6.5L9 18.5',
  clipboard: `${box(5, 4.5, 14, 16, 2.2)}${box(9, 3, 6, 3.4, 1.2)}M9 13.3l2.2 2.2 4-4.3`,
  download: 'M12 3.5V15M7.5 10.8l4.5 4.5 4.5-4.5M4.5 16v2.5a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2V16',
  flag: 'M5.5 21V4.5c4-2 6.5 2 13 .3v8.9c-6.5 1.7-9-2.3-13-.3',
  folder: 'M3.5 7.5a2 2 0 0 1 2-2h4L11.7 8h6.8a2 2 0 0 1 2 2v7.5a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2Z',
  globe: `${circle(12, 12, 8.5)}M3.5 12h17M12 3.5c2.4 2.4 3.6 5.2 3.6 8.5s-1.2 6.1-3.6 8.5c-2.4-2.4-3.6-5.2-3.6-8.5S9.6 5.9 12 3.5Z`,
  headphones: `M4 15.5V12a8 8 0 0 1 16 0v3.5${box(4, 14, 3.4, 6, 1.6)}${box(16.6, 14, 3.4, 6, 1.6)}`,
  hexagon: 'M12 3l7.8 4.5v9L12 21l-7.8-4.5v-9Z',
  layers: 'M12 3.5L20.5 8 12 12.5 3.5 8ZM3.5 12l8.5 4.5 8.5-4.5M3.5 16l8.5 4.5 8.5-4.5',
  letters: `M3 18.5l5-13 5 13M4.8 14h6.4${circle(17.6, 15.6, 2.9)}M20.5 12.3v6.2`,
  lock: `${box(5, 10.5, 14, 10, 2.2)}M8 10.5v-3a4 4 0 0 1 8 0v3`,
  microphone: `${box(9, 3, 6, 11.5, 3)}M5.5 11.5a6.5 6.5 0 0 0 13 0M12 18v3`,
  network: `${circle(12, 5.5, 2.4)}${circle(5.5, 17.5, 2.4)}${circle(18.5, 17.5, 2.4)}M10.9 7.7l-4.2 7.7M13.1 7.7l4.2 7.7M8 17.5h8`,
  page: `${SHEET}M8 12.5h7M8 16h5`,
  pageUp: `${SHEET}M11.5 17.2v-5.7M9 13.8l2.5-2.5 2.5 2.5`,
  plug: 'M8.5 3.5V8M15.5 3.5V8M6 8h12v3.5a6 6 0 0 1-12 0ZM12 17.5V21',
  plus: 'M12 5v14M5 12h14',
  question: `${BUBBLE}M10 8.7a2 2 0 1 1 2.9 1.8c-.6.3-.9.7-.9 1.3M12 14.2h.01`,
  share:
    'M12 14.5v-11M8 7.3l4-3.8 4 3.8M7.5 10.5H6A1.5 1.5 0 0 0 4.5 12v7A1.5 1.5 0 0 0 6 20.5h12a1.5 1.5 0 0 0 1.5-1.5v-7a1.5 1.5 0 0 0-1.5-1.5h-1.5',
  signOut: 'M13.5 4.5H7a2 2 0 0 0-2 2v11a2 2 0 0 0 2 2h6.5M10.5 12h10M17 8.5l3.5 3.5-3.5 3.5',
  sparkles:
    'M10 4.5l1.7 4.8 4.8 1.7-4.8 1.7L10 17.5l-1.7-4.8L3.5 11l4.8-1.7ZM18 15.2l.8 2.2 2.2.8-2.2.8-.8 2.2-.8-2.2-2.2-.8 2.2-.8ZM18.5 3v3.6M16.7 4.8h3.6',
  speaker: 'M4 9.5h3.2l4.8-4v13l-4.8-4H4ZM15.5 9a4.2 4.2 0 0 1 0 6M18 6.5a7.8 7.8 0 0 1 0 11',
  trash:
    'M4.5 6.8h15M9 6.8V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.8M6.3 6.8l.8 11.8a2 2 0 0 0 2 1.9h5.8a2 2 0 0 0 2-1.9l.8-11.8M10 11v5M14 11v5',
  waves: 'M4 10v4M8 6.5v11M12 3.5v17M16 7.5v9M20 10.5v3',
} as const;

export type GlyphName = keyof typeof GLYPH_PATHS;
