import type MarkdownIt from 'markdown-it';
import { type AnswerBlock, findMarkers } from '../blocks/answerBlocks';

type InlineRule = Parameters<MarkdownIt['inline']['ruler']['push']>[1];

/** The parser's token for a citation: its content is the quotation. */
export const CITE_TOKEN = 'cite_marker';

/** The citations of the line that was read last, by their places. A line is asked about at each of its brackets. */
let line = { text: '', markers: new Map<number, AnswerBlock>() };

function markerAt(text: string, position: number): AnswerBlock | undefined {
  if (line.text !== text) {
    const markers = findMarkers(text).filter((block) => block.kind === 'cite');
    line = { text, markers: new Map(markers.map((block) => [block.start, block])) };
  }
  return line.markers.get(position);
}

const citeRule: InlineRule = (state, silent) => {
  const { src, pos, posMax } = state;
  if (silent || !src.startsWith('[[', pos)) return false;
  const marker = markerAt(src, pos);
  if (!marker || marker.end > posMax) return false;
  state.pos = marker.end;

  // "… from water [[cite: …]]." reads as a sentence with its full stop, and the citation after it.
  const punctuation = /^[.,!?]+/.exec(src.slice(marker.end, posMax))?.[0];
  if (punctuation && (state.pending.trim() || state.tokens.length > 0)) {
    const text = state.pending.trimEnd();
    state.pending = text + punctuation + state.pending.slice(text.length);
    state.pos += punctuation.length;
  }
  state.push(CITE_TOKEN, '', 0).content = marker.body;
  return true;
};

/** Citations stay in the markdown, where their passage stands. */
export function citeMarkerPlugin(parser: MarkdownIt): void {
  parser.inline.ruler.before('link', CITE_TOKEN, citeRule);
}
