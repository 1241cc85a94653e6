import type { CodeTokenKind } from './highlight';

type CodeColours = Readonly<Record<Exclude<CodeTokenKind, 'plain'>, string>>;

export const CODE_LIGHT: CodeColours = {
  keyword: '#A0249C',
  literal: '#9A4A00',
  string: '#216E2C',
  comment: '#596069',
  number: '#9A4A00',
  call: '#1E56B0',
  tag: '#B0222E',
  attr: '#845600',
};

export const CODE_DARK: CodeColours = {
  keyword: '#D6A2F2',
  literal: '#F2B880',
  string: '#A8D99A',
  comment: '#A8B0B9',
  number: '#F2B880',
  call: '#8EC1FF',
  tag: '#F2939A',
  attr: '#E8C77A',
};

export const tokenInk = (kind: CodeTokenKind, dark: boolean, plainInk: string): string =>
  kind === 'plain' ? plainInk : (dark ? CODE_DARK : CODE_LIGHT)[kind];
