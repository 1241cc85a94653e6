interface PdfPage {
  width: number;
  height: number;
  /** What is drawn, in PDF's own commands. The font is /F1. */
  content: string;
}

/** A text as PDF writes it: in brackets, with the letters that its plainest encoding has. */
export const pdfText = (text: string): string =>
  `(${text
    .normalize('NFKC')
    .replace(/[’‘]/g, "'")
    .replace(/[–—→]/g, '-')
    .replace(/[^\x20-\xff]/g, '?')
    .replace(/[()\\]/g, '\\$&')})`;

/** A plain PDF of text pages: enough to see the app show, count and read one. */
export function textPdf(pages: string[][]): Buffer {
  return pdfOf(pages.map(textPage));
}

export function textPage(lines: string[]): PdfPage {
  const drawn = lines.map((line, row) => {
    const size = row === 0 ? 20 : 12;
    return `/F1 ${size} Tf ${pdfText(line)} Tj 0 -${row === 0 ? 34 : 19} Td`;
  });
  return { width: 595, height: 842, content: `BT 64 770 Td\n${drawn.join('\n')}\nET` };
}

export function pdfOf(pages: PdfPage[]): Buffer {
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, index) => `${4 + 2 * index} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  ];
  for (const [index, { width, height, content }] of pages.entries()) {
    objects.push(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + 2 * index} 0 R >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    );
  }
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = file.length;
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  file += `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF\n`;
  return Buffer.from(file, 'latin1');
}
