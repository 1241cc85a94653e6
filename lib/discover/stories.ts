import { t } from '@/i18n';
import type { ConnectorId } from '@/lib/connectors/connectorIds';
import { isWide } from '@/lib/layout/layoutClass';
import type { EasyPalette } from '@/lib/settings/easyPalettes';
import type { Scheme } from '@/lib/theme/scheme';

/** In the order in which they are told. */
export const STORY_KEYS = ['notebook', 'flag', 'skills', 'connectors'] as const;
export type StoryKey = (typeof STORY_KEYS)[number];

/** What the words and the pictures depend on. */
export interface StoryFacts {
  /** Wide windows write "Study" on the button that phones draw as a graduation cap. */
  studyWord: boolean;
  android: boolean;
  /** Other apps can share files into Quolo. */
  androidShare: boolean;
}

export const storyFacts = (windowWidth: number, androidShare: boolean): StoryFacts => ({
  studyWord: isWide(windowWidth),
  android: true,
  androidShare,
});

/** Notebooks of Goodnotes reach the app by being shared into it. */
export const goodnotesShown = ({ android, androidShare }: StoryFacts): boolean => !android || androidShare;

/** The connectors that the picture of the last story shows. */
export const connectorArtTiles = (facts: StoryFacts): ConnectorId[] =>
  goodnotesShown(facts) ? ['share', 'goodnotes', 'drive', 'calendar'] : ['drive', 'calendar'];

/** How many of them are apps: sharing is a way, not an app. */
export const connectorArtCount = (facts: StoryFacts): number =>
  connectorArtTiles(facts).filter((id) => id !== 'share').length;

export interface StoryWords {
  eyebrow: string;
  title: string;
  body: string;
}

export function storyWords(key: StoryKey, facts: StoryFacts): StoryWords {
  return {
    eyebrow: t(`discover.${key}.eyebrow`),
    title: t(`discover.${key}.title`),
    body: storyBody(key, facts),
  };
}

function storyBody(key: StoryKey, facts: StoryFacts): string {
  if (key === 'notebook') {
    return facts.studyWord
      ? t('discover.notebook.body_word', { study: t('chat.study') })
      : t('discover.notebook.body_cap');
  }
  if (key === 'flag') return t('discover.flag.body', { recordings: t('recs.title') });
  if (key === 'skills') {
    const [fast, expert] = [t('composer.mode.fast'), t('composer.mode.expert')];
    return t('discover.skills.body', { skills: t('skills.title'), fast, expert });
  }
  const connectors = t('composer.chip.connectors');
  return goodnotesShown(facts)
    ? t('discover.connectors.body', { connectors })
    : t('discover.connectors.body_no_goodnotes', { connectors });
}

export function storyA11yLabel(index: number, count: number, { eyebrow, title, body }: StoryWords): string {
  return [t('discover.a11y_step', { n: index + 1, total: count }), eyebrow, title, body].join('. ');
}

export const storyButtonLabel = (index: number, count: number): string =>
  t(index >= count - 1 ? 'discover.start' : 'discover.next');

export interface StoryColours {
  /** the ground of the picture */
  tint: string;
  /** the progress bars and the main button */
  accent: string;
  /** the small heading */
  eyebrow: string;
}

const story = (tint: string, accent: string, eyebrow: string): StoryColours => ({ tint, accent, eyebrow });

export const storyColours: Readonly<Record<StoryKey, Readonly<Record<Scheme, StoryColours>>>> = {
  notebook: {
    light: story('#EEEDFC', '#4F46E5', '#4F46E5'),
    dark: story('#1D1B3A', '#4F46E5', '#A5A0FF'),
  },
  flag: {
    light: story('#FCEEF0', '#C23A33', '#C23A33'),
    dark: story('#371C21', '#C23A33', '#FF8A80'),
  },
  skills: {
    light: story('#F1ECFD', '#7646E0', '#7646E0'),
    dark: story('#271D42', '#7646E0', '#C3A6FF'),
  },
  connectors: {
    light: story('#E6F5F2', '#0D7F71', '#0D7F71'),
    dark: story('#112E2A', '#0D7F71', '#5FD3C2'),
  },
};

/** The colours of the screen around the stories. */
export interface StoryInks {
  ground: string;
  title: string;
  body: string;
  /** the fill of the Previous button */
  back: string;
}

const INKS: Readonly<Record<Scheme, StoryInks>> = {
  light: { ground: '#FFFFFF', title: '#15141C', body: '#55546A', back: '#F2F2F6' },
  dark: { ground: '#0C0D12', title: '#F2F2F7', body: '#B4B3C4', back: '#23242E' },
};

/** Easy reading lays its own ground under the stories, too. */
export const storyInk = (scheme: Scheme, easy: EasyPalette | null): StoryInks =>
  easy ? { ground: easy.ground, title: easy.ink, body: easy.inkSoft, back: easy.surface } : INKS[scheme];
