import { ACCENTS, type CharacterKind, DOUBLE_STRUCK, smallCharacters, TEX_CHARACTERS } from './texCharacters';

/** Formulas nested deeper than a person writes them are left as TeX: reading them would exhaust the stack. */
const MOST_NESTED = 60;

class TooNested extends Error {}

type PieceKind = CharacterKind | 'comma' | 'start';

/** Plain text that grows piece by piece, with the blanks that a reader expects between the pieces. */
class Line {
  private readonly pieces: string[] = [];
  private last: PieceKind = 'start';
  private gap = false;

  /** Within an exponent or an index everything stands close together. */
  constructor(private readonly close: boolean) {}

  get text(): string {
    return this.pieces.join('').trim();
  }

  add(piece: string, kind: PieceKind): void {
    if (!piece) return;
    const afterTerm = this.last === 'plain' || this.last === 'closing';
    // A sign at the start or after another sign belongs to its number: "= −5".
    const joins = kind === 'relation' || (kind === 'operation' && afterTerm);
    const follows = kind === 'closing' || kind === 'comma';
    const named = this.last === 'function' && (kind === 'plain' || kind === 'function');
    const apart = (joins && !this.close) || named || (kind === 'function' && afterTerm);
    if (!follows && (this.gap || apart)) this.pieces.push(' ');
    this.pieces.push(piece);
    this.gap = (joins || kind === 'comma') && !this.close;
    this.last = kind;
  }

  /** Adds to the piece before: an exponent, an index, a prime. `apart` keeps a following letter from joining it. */
  attach(mark: string, apart: boolean): void {
    this.pieces.push(mark);
    this.gap ||= apart;
    if (this.last !== 'function') this.last = 'plain';
  }

  space(): void {
    this.gap = true;
  }

  lineBreak(): void {
    this.pieces.push('\n');
    this.gap = false;
    this.last = 'start';
  }
}

const SPACES = new Set([',', ';', ':', '>', ' ', '\n', 'quad', 'qquad', 'enspace', 'thinspace', 'hfill']);

/** Commands that change how a formula looks, not what it says. */
const SILENT = new Set(
  (
    '! displaystyle textstyle scriptstyle scriptscriptstyle limits nolimits nonumber notag hline big Big bigg Bigg ' +
    'bigl Bigl biggl Biggl bigr Bigr biggr Biggr bigm Bigm rm bf it sf tt cal mathstrut strut allowbreak'
  ).split(' '),
);

const SILENT_WITH_ARGUMENT = new Set([
  'label',
  'hspace',
  'vspace',
  'phantom',
  'hphantom',
  'vphantom',
  'color',
]);

const WORDS = new Set([
  'text',
  'textrm',
  'textnormal',
  'textbf',
  'textit',
  'textsf',
  'texttt',
  'mbox',
  'hbox',
]);

const WRAPPERS = new Set(
  (
    'mathrm mathbf mathit mathsf mathtt mathcal mathscr mathfrak boldsymbol bm pmb cancel bcancel xcancel boxed fbox ' +
    'mathop mathbin mathrel mathord mathopen mathclose overbrace underbrace underline smash substack ensuremath'
  ).split(' '),
);

const MATRIX_EDGES: Readonly<Record<string, [string, string]>> = {
  pmatrix: ['(', ')'],
  bmatrix: ['[', ']'],
  Bmatrix: ['{', '}'],
  vmatrix: ['|', '|'],
  Vmatrix: ['‖', '‖'],
  cases: ['{', '}'],
  matrix: ['', ''],
  smallmatrix: ['', ''],
  array: ['', ''],
};

/** Reaches no further than it looks, so that "/" or "√" can stand beside it. */
const ONE_FACTOR = /^[∂Δ√−]?(?:\d[\d.,]*|\p{L}+[\u0300-\u036f′₀-₉]*|\([^()]*\))[⁰¹²³⁴-⁹ⁿ!]*$/u;
const SUM_WITHIN = /.[\s+−±∓=<>≤≥≠]/u;

const inParentheses = (text: string) => `(${text})`;
const asFactor = (text: string) => (ONE_FACTOR.test(text) ? text : inParentheses(text));
const asNumerator = (text: string) =>
  SUM_WITHIN.test(text.replace(/\([^()]*\)/g, '()')) ? inParentheses(text) : text;

/** Reads one formula from left to right. What it doesn't know it leaves as it was written. */
class TexReader {
  private at = 0;
  private depth = 0;
  /** Whether the reader stands directly inside an environment of rows, where "&" and "\\" end a cell. */
  private rows = false;

  constructor(private readonly tex: string) {}

  readAll(): string {
    const line = new Line(false);
    while (this.at < this.tex.length) {
      this.readInto(line, '');
      // A closing brace that nothing opened.
      this.at++;
    }
    return line.text;
  }

  /** Reads up to the closing sign, which stays unread. */
  private readInto(line: Line, closing: '' | '}' | ']'): void {
    if (++this.depth > MOST_NESTED) throw new TooNested();
    while (this.at < this.tex.length) {
      const next = this.tex[this.at];
      if (next === '}' || (closing !== '' && next === closing)) break;
      if (next === '\\' && this.tex.startsWith('\\end{', this.at)) {
        if (this.rows) break;
        this.at += 4;
        this.argument(false);
        continue;
      }
      if (this.rows && (next === '&' || this.tex.startsWith('\\\\', this.at))) break;
      this.readPiece(line);
    }
    this.depth--;
  }

  private readPiece(line: Line): void {
    const character = String.fromCodePoint(this.tex.codePointAt(this.at) ?? 0);
    if (character === '\\' || character === '{') {
      if (character === '{') line.add(this.argument(false), 'plain');
      else this.readCommand(line);
      return;
    }
    this.at += character.length;
    if (character === '^') this.attachScript(line, 'raised');
    else if (character === '_') this.attachScript(line, 'lowered');
    else if (character === "'") line.attach('′', false);
    else if (character === '~') line.space();
    else if (character === '-') line.add('−', 'operation');
    else if (character === '+') line.add('+', 'operation');
    else if ('=<>'.includes(character)) line.add(character, 'relation');
    else if ('(['.includes(character)) line.add(character, 'opening');
    else if (')]!'.includes(character)) line.add(character, 'closing');
    else if (',;:'.includes(character)) line.add(character, this.withinNumber() ? 'plain' : 'comma');
    else if (character.trim() && !'$&'.includes(character)) line.add(character, 'plain');
  }

  /** Whether the sign just read stands between two digits, as in 3,5. */
  private withinNumber(): boolean {
    return /\d/.test(this.tex[this.at - 2] ?? '') && /\d/.test(this.tex[this.at] ?? '');
  }

  private commandName(): string {
    const start = ++this.at;
    while (/[A-Za-z]/.test(this.tex[this.at] ?? '')) this.at++;
    if (this.at === start) this.at += String.fromCodePoint(this.tex.codePointAt(start) ?? 0).length;
    return this.tex.slice(start, this.at);
  }

  private readCommand(line: Line): void {
    const name = this.commandName();
    const known = TEX_CHARACTERS.get(name);
    if (known) line.add(known.text, known.kind);
    else if (name === '\\') line.lineBreak();
    else if (SPACES.has(name)) line.space();
    else if (SILENT_WITH_ARGUMENT.has(name)) this.argument(false);
    else if (name === 'left' || name === 'right' || name === 'middle') this.skipEmptyDelimiter();
    else if (name === 'begin') this.readEnvironment(line);
    else if (name === 'not') this.readStruck(line);
    else if (name === 'operatorname') line.add(this.argument(true).replace(/^\*/, ''), 'function');
    else if (name === 'xrightarrow' || name === 'xleftarrow') line.add(this.labelledArrow(name), 'relation');
    else if (!SILENT.has(name)) {
      if (name === 'pmod' || name === 'tag') line.space();
      line.add(this.commandWithArguments(name) ?? `\\${name}`, 'plain');
    }
  }

  /** What a command makes of its arguments, or none for an unknown one. */
  private commandWithArguments(name: string): string | undefined {
    if (WORDS.has(name)) return this.words();
    if (WRAPPERS.has(name)) return this.argument(false);
    const accent = ACCENTS.get(name);
    if (accent) return accented(this.argument(false), accent);
    switch (name) {
      case 'frac':
      case 'dfrac':
      case 'tfrac':
      case 'cfrac': {
        const above = this.argument(false);
        return `${asNumerator(above)}/${asFactor(this.argument(false))}`;
      }
      case 'binom':
      case 'dbinom':
      case 'tbinom': {
        const from = this.argument(false);
        return `C(${from}, ${this.argument(false)})`;
      }
      case 'sqrt': {
        const root = this.optionalArgument();
        const sign = root === '3' ? '∛' : root === '4' ? '∜' : `${smallCharacters(root, 'raised') ?? root}√`;
        return sign + asFactor(this.argument(false));
      }
      case 'mathbb': {
        const letter = this.argument(false);
        return DOUBLE_STRUCK.get(letter) ?? letter;
      }
      case 'overline':
        return this.argument(false).replace(/\S/gu, '$&\u0305');
      case 'textcolor':
      case 'overset':
      case 'underset':
      case 'stackrel':
        this.argument(false);
        return this.argument(false);
      case 'pmod':
        return `(mod ${this.argument(false)})`;
      case 'tag':
        return inParentheses(this.words());
      case 'ce':
        return chemical(this.words());
      default:
        return undefined;
    }
  }

  /** "\left." stands for a bracket that isn't drawn. */
  private skipEmptyDelimiter(): void {
    this.skipBlanks();
    if (this.tex[this.at] === '.') this.at++;
  }

  private readStruck(line: Line): void {
    const sign = this.argument(true);
    if (sign) line.add(`${sign}\u0338`, 'relation');
  }

  private labelledArrow(name: string): string {
    this.optionalArgument();
    const label = this.argument(true);
    return name === 'xrightarrow' ? `—${label}→` : `←${label}—`;
  }

  private skipBlanks(): void {
    while (/\s/.test(this.tex[this.at] ?? '')) this.at++;
  }

  /** A group in braces, or the one piece that stands in its place. */
  private argument(close: boolean): string {
    const rows = this.rows;
    this.rows = false;
    const line = new Line(close);
    this.skipBlanks();
    if (this.tex[this.at] === '{') {
      this.at++;
      this.readInto(line, '}');
      this.at++;
    } else if (this.at < this.tex.length && this.tex[this.at] !== '}') {
      if (++this.depth > MOST_NESTED) throw new TooNested();
      this.readPiece(line);
      this.depth--;
    }
    this.rows = rows;
    return line.text;
  }

  private optionalArgument(): string {
    this.skipBlanks();
    if (this.tex[this.at] !== '[') return '';
    const rows = this.rows;
    this.rows = false;
    const line = new Line(true);
    this.at++;
    this.readInto(line, ']');
    this.at++;
    this.rows = rows;
    return line.text;
  }

  /** The words of a text command, blanks included. */
  private words(): string {
    this.skipBlanks();
    if (this.tex[this.at] !== '{') return this.argument(false);
    const start = ++this.at;
    let open = 1;
    for (; this.at < this.tex.length; this.at++) {
      const character = this.tex[this.at];
      if (character === '\\') this.at++;
      else if (character === '{') open++;
      else if (character === '}' && --open === 0) break;
    }
    const words = this.tex.slice(start, this.at);
    this.at++;
    return words.replace(/\\([%$&#_{} ])/g, '$1').replace(/(^|[^\\])[{}$]/g, '$1');
  }

  private attachScript(line: Line, place: 'raised' | 'lowered'): void {
    const script = this.argument(true);
    if (!script) return;
    const small =
      smallCharacters(script, place) ??
      (place === 'raised' && /^[∘°′*∗†]+$/u.test(script) ? script.replace('∘', '°') : undefined);
    if (small) {
      line.attach(small, false);
      return;
    }
    // An index may be a word, as in v_max; an exponent of several letters is a product.
    const word = (place === 'raised' ? /^\p{L}$/u : /^[\p{L}\p{N}]+$/u).test(script);
    line.attach((place === 'raised' ? '^' : '_') + (word ? script : inParentheses(script)), word);
  }

  private readEnvironment(line: Line): void {
    const name = this.words().replace('*', '');
    if (name === 'array' || name === 'alignedat' || name === 'alignat') this.words();
    const edges = Object.hasOwn(MATRIX_EDGES, name) ? MATRIX_EDGES[name] : undefined;
    const outer = this.rows;
    this.rows = true;
    const rows: string[][] = [[]];
    while (this.at < this.tex.length) {
      const cell = new Line(false);
      this.readInto(cell, '');
      rows.at(-1)?.push(cell.text.replace(edges ? /[,;]$/ : /$^/, ''));
      if (this.tex[this.at] === '&') this.at++;
      else if (this.tex.startsWith('\\\\', this.at)) {
        this.at += 2;
        rows.push([]);
      } else break;
    }
    this.rows = outer;
    if (this.tex.startsWith('\\end', this.at)) {
      this.at += 4;
      this.words();
    }
    const written = rows
      .map((cells) => cells.filter(Boolean).join(edges ? ', ' : ' '))
      .filter(Boolean)
      .join(edges ? '; ' : '\n');
    line.add(edges ? edges[0] + written + edges[1] : written, 'plain');
  }
}

/** A chemical formula: H2O is H₂O, and SO4^2- is SO₄²⁻. */
const chemical = (formula: string): string =>
  formula
    .replace(/<=>|<->/g, '⇌')
    .replaceAll('->', '→')
    .replace(/(?<=[A-Za-z)\]])\d+/g, (count) => smallCharacters(count, 'lowered') ?? count)
    .replace(/\^(\d*[+-])/g, (_, charge: string) => smallCharacters(charge, 'raised') ?? charge);

/** The accent over the middle letter: the angle ABC is written with its hat on B. */
function accented(text: string, accent: string): string {
  const letters = [...text];
  letters.splice(Math.ceil(letters.length / 2), 0, accent);
  return letters.join('');
}

/** A formula in plain characters, as a person would type or read it aloud. TeX that has no such form stays in it. */
export function readTex(tex: string): string {
  try {
    return new TexReader(tex)
      .readAll()
      .replace(/ {2,}/g, ' ')
      .replace(/ ?\n ?/g, '\n')
      .normalize('NFC');
  } catch (error) {
    if (error instanceof TooNested) return tex.trim();
    throw error;
  }
}
