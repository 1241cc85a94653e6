import type { Scheme } from '@/lib/theme/scheme';
import { type StoryKey, storyColours } from './stories';

/** The colours that a story's picture is drawn with. */
export interface ArtInks {
  /** raised surfaces */
  card: string;
  /** wells, and what isn't chosen */
  fill: string;
  ink: string;
  soft: string;
  shadow: string;
  /** what the story is about */
  accent: string;
  /** the accent where it is text: lighter at night */
  accentInk: string;
  /** a breath of the accent behind what is chosen */
  accentSoft: string;
}

const PLAIN = {
  light: {
    card: '#FFFFFF',
    fill: 'rgba(28,26,60,0.06)',
    ink: '#1B1930',
    soft: '#66637A',
    shadow: 'rgba(40,30,90,0.14)',
  },
  dark: {
    card: 'rgba(255,255,255,0.09)',
    fill: 'rgba(255,255,255,0.10)',
    ink: '#F4F3FA',
    soft: 'rgba(244,243,250,0.66)',
    shadow: 'rgba(0,0,0,0.22)',
  },
} as const;

export function artInks(story: StoryKey, scheme: Scheme): ArtInks {
  const { accent, eyebrow } = storyColours[story][scheme];
  return {
    ...PLAIN[scheme],
    accent,
    accentInk: eyebrow,
    accentSoft: `${eyebrow}${scheme === 'dark' ? '2E' : '14'}`,
  };
}
