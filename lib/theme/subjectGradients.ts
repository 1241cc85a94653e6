import type { Scheme } from './scheme';

/** The first and the last colour of a subject's gradient. */
export type GradientPair = readonly [first: string, second: string];

/** Gradients of the light scheme, by the colour that a subject is stored with. */
export const SUBJECT_GRADS: Readonly<Record<string, GradientPair>> = {
  '#5A52FF': ['#6C63FF', '#4A41E0'],
  '#FF6B6B': ['#FF8585', '#F25555'],
  '#34C77B': ['#46D98C', '#27A865'],
  '#FF9F45': ['#FFB163', '#F58A2E'],
  '#46C9E0': ['#5FD6EA', '#2FAFC7'],
  '#A88BFF': ['#B89BFF', '#9472F0'],
  '#FF7AB6': ['#FF92C6', '#F25EA0'],
  '#FFB02E': ['#FFC04F', '#F59A12'],
  '#3B82F6': ['#5B9BFF', '#2563EB'],
  '#12A594': ['#2AC1AE', '#0B7E71'],
  '#9DC443': ['#B4D95C', '#79A22C'],
  '#F2CB33': ['#FFDB4D', '#D6A912'],
  '#F03E6E': ['#FF6089', '#D11E50'],
  '#B14BE0': ['#C56BF0', '#8E2FB8'],
  '#BE6C46': ['#D98A5E', '#9A5230'],
  '#6B7A99': ['#8592AD', '#515E7A'],
  '#A6DB3C': ['#B8E85A', '#8CBF22'],
  '#EE9FA0': ['#F7B5B5', '#E0898B'],
  '#86E3C3': ['#9DEDD2', '#62CFAA'],
  '#B82FB3': ['#C43ABF', '#9C1C97'],
  '#2A3F87': ['#3B529E', '#1F306D'],
  '#DCC596': ['#E8D5AE', '#C9AD78'],
};

export const SUBJECT_GRADS_DARK: Readonly<Record<string, GradientPair>> = {
  '#5A52FF': ['#7B72FF', '#3D34D6'],
  '#FF6B6B': ['#FF9A9A', '#E23B3B'],
  '#34C77B': ['#57EC9E', '#189253'],
  '#FF9F45': ['#FFC178', '#EE7A12'],
  '#46C9E0': ['#72E4F5', '#1C9BB4'],
  '#A88BFF': ['#C6ADFF', '#8055E8'],
  '#FF7AB6': ['#FFA6D2', '#E8458D'],
  '#FFB02E': ['#FFCF6B', '#E88A00'],
  '#3B82F6': ['#74AEFF', '#1751D6'],
  '#12A594': ['#3BD9C4', '#04695E'],
  '#9DC443': ['#C6ED6E', '#688F1C'],
  '#F2CB33': ['#FFE471', '#C39600'],
  '#F03E6E': ['#FF7A9E', '#BC0E40'],
  '#B14BE0': ['#D284FF', '#7D1FA6'],
  '#BE6C46': ['#EA9E71', '#8A4423'],
  '#6B7A99': ['#9AA7C2', '#43506B'],
  '#A6DB3C': ['#CDF57D', '#6E9A0E'],
  '#EE9FA0': ['#FFCACA', '#CB6C6F'],
  '#86E3C3': ['#B4F7E0', '#3FB48C'],
  '#B82FB3': ['#D04ACB', '#83107E'],
  '#2A3F87': ['#5570C4', '#18265A'],
  '#DCC596': ['#F2E2C0', '#B0915A'],
};

/** A colour without a gradient of its own gives a flat one. */
export function gradFor(colour: string, scheme: Scheme): GradientPair {
  const gradients = scheme === 'dark' ? SUBJECT_GRADS_DARK : SUBJECT_GRADS;
  return gradients[colour.toUpperCase()] ?? [colour, colour];
}

/** The one of a subject's two colours that stands out on the scheme's ground. */
export function folderTone(colour: string, scheme: Scheme): string {
  const [first, second] = gradFor(colour, scheme);
  return scheme === 'light' ? second : first;
}
