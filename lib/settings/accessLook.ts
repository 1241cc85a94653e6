import type { Scheme } from '@/lib/theme/scheme';

/** The accessibility screen has colours of its own, with more contrast than the app's. */
export interface AccessColours {
  /** top of the page's gradient, and the band behind the status bar */
  top: string;
  bottom: string;
  card: string;
  ink: string;
  /** secondary lines */
  sub: string;
  /** section titles */
  accent: string;
  /** switches that are on, the open tab, the frame of what is chosen */
  knobOn: string;
  knobOff: string;
  /** the track of tabs and segments */
  segment: string;
  segmentOn: string;
  segmentInk: string;
  /** the frame of what isn't chosen */
  chipLine: string;
  shadow: string;
  badgeOn: string;
  badgeOnInk: string;
  badgeOff: string;
  badgeOffInk: string;
}

export const ACCESS_COLOURS: Readonly<Record<Scheme, AccessColours>> = {
  light: {
    top: '#ECE8FB',
    bottom: '#F6EEF5',
    card: '#FFFFFF',
    ink: '#15131F',
    sub: '#5E5A72',
    accent: '#4C49D6',
    knobOn: '#4C49D6',
    knobOff: '#D9D5E6',
    segment: '#F1EFF7',
    segmentOn: '#FFFFFF',
    segmentInk: '#4E4A63',
    chipLine: '#E6E2F3',
    shadow: 'rgba(40,30,90,0.12)',
    badgeOn: '#DDF5E6',
    badgeOnInk: '#17703F',
    badgeOff: '#ECEAF1',
    badgeOffInk: '#5E5A72',
  },
  dark: {
    top: '#0C0D12',
    bottom: '#0C0D12',
    card: '#181922',
    ink: '#F5F6FA',
    sub: 'rgba(255,255,255,0.6)',
    accent: '#A29EFF',
    knobOn: '#5A52FF',
    knobOff: '#3A3B44',
    segment: '#24252F',
    segmentOn: '#3A3B48',
    segmentInk: 'rgba(255,255,255,0.7)',
    chipLine: '#3D3E45',
    shadow: 'rgba(0,0,0,0.4)',
    badgeOn: '#1F3D2B',
    badgeOnInk: '#6EE7A0',
    badgeOff: '#2A2B35',
    badgeOffInk: 'rgba(255,255,255,0.6)',
  },
};
