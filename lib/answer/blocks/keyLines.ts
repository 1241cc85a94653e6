/** One "key: value" line of a block's body. */
export interface KeyLine {
  /** Lower-case. */
  key: string;
  value: string;
}

/** The "key: value" lines of a body; lines without a colon are left out. A value may hold further colons. */
export function keyLines(body: string): KeyLine[] {
  const lines: KeyLine[] = [];
  for (const line of body.split('\n')) {
    const colon = line.indexOf(':');
    if (colon < 0) continue;
    lines.push({ key: line.slice(0, colon).trim().toLowerCase(), value: line.slice(colon + 1).trim() });
  }
  return lines;
}
