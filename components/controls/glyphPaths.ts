// What the app's set of outline glyphs lacks, drawn to match it: lines of 2 on a square of 24, without a fill.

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
const PIN = 'M8.5 3.5h7M9.5 3.5v6L6.5 13v2h11v-2l-3-3.5v-6M12 15v5.5';

export const GLYPH_PATHS = {
  board:
    'M3 4h18M4.5 4v9.5a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2V4M12 15.5V18M8.5 21l3.5-3 3.5 3M8.3 11.5l2.6-2.7 2.1 1.7 2.8-3',
  'speech-bubbles':
    'M5 3.8h8.5a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2H8.3L5 15.6v-2.8a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2ZM18.6 8.8h.4a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2v2.7l-3.3-2.7H11.5',
  'graduation-cap':
    'M12 4.5l-9.5 5 9.5 5 9.5-5ZM6.5 11.8v4.7c1.6 1.4 3.4 2 5.5 2s3.9-.6 5.5-2v-4.7M21.5 9.5V15',
  checklist: 'M3.5 6.8l1.6 1.6L8 5.2M3.5 16.3l1.6 1.6L8 14.7M11.5 7h9M11.5 16.5h9',
  'clipboard-check': `${box(5, 4.5, 14, 16, 2.2)}${box(9, 3, 6, 3.4, 1.2)}M9 13.3l2.2 2.2 4-4.3`,
  network: `${circle(12, 5.5, 2.4)}${circle(5.5, 17.5, 2.4)}${circle(18.5, 17.5, 2.4)}M10.9 7.7l-4.2 7.7M13.1 7.7l4.2 7.7M8 17.5h8`,
  'file-up': `${SHEET}M11.5 17.2v-5.7M9 13.8l2.5-2.5 2.5 2.5`,
  scales:
    'M12 3.5v17M8 20.5h8M5.5 7L12 5.5 18.5 7M5.5 7l-3 6.5a3.1 3.1 0 0 0 6 0ZM18.5 7l-3 6.5a3.1 3.1 0 0 0 6 0Z',
  'numbered-list': 'M11 6.5h9.5M11 17.5h9.5M4 4.8l1.8-1.3V9M3.8 16.3a1.6 1.6 0 1 1 2.8 1.2L3.8 20.5h3.4',
  'light-bulb':
    'M9.5 17.5h5M10.3 20.8h3.4M9.5 17.5c0-1.7-.7-2.6-1.6-3.6a5.9 5.9 0 1 1 8.2 0c-.9 1-1.6 1.9-1.6 3.6',
  plug: 'M8.5 3.5V8M15.5 3.5V8M6 8h12v3.5a6 6 0 0 1-12 0ZM12 17.5V21',
  'question-bubble': `${BUBBLE}M10 8.7a2 2 0 1 1 2.9 1.8c-.6.3-.9.7-.9 1.3M12 14.2h.01`,
  sparkles:
    'M10 4.5l1.7 4.8 4.8 1.7-4.8 1.7L10 17.5l-1.7-4.8L3.5 11l4.8-1.7ZM18 15.2l.8 2.2 2.2.8-2.2.8-.8 2.2-.8-2.2-2.2-.8 2.2-.8ZM18.5 3v3.6M16.7 4.8h3.6',
  'sound-waves': 'M4 10v4M8 6.5v11M12 3.5v17M16 7.5v9M20 10.5v3',
  'pin-outline': PIN,
  'pin-off-outline': `${PIN}M4 4l16 16`,
} as const;

export type DrawnGlyphName = keyof typeof GLYPH_PATHS;
