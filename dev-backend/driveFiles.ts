import { textPdf } from './demo/pdf';

/** What the student keeps in Google Drive. */
export interface DriveFile {
  id: string;
  name: string;
  kind: string | null;
  /** A Google file, which leaves Drive as a PDF. */
  exported: boolean;
  problem: 'too_big' | 'type' | null;
  content: Buffer;
}

const file = (id: string, name: string, lines: string[], more: Partial<DriveFile> = {}): DriveFile => ({
  id,
  name,
  kind: 'pdf',
  exported: false,
  problem: null,
  content: textPdf([[name.replace(/\.pdf$/, ''), ...lines]]),
  ...more,
});

export const DRIVE_FILES: readonly DriveFile[] = [
  file('drive-cell-biology', 'Cell biology notes.pdf', [
    'The mitochondrion turns sugar and oxygen into ATP.',
    'Its inner membrane is folded, which gives it room for more of the enzymes.',
  ]),
  file(
    'drive-essay-outline',
    'Essay outline',
    ['Thesis: the printing press changed who could argue in public.', 'Evidence, objection, answer.'],
    { exported: true },
  ),
  file('drive-field-trip', 'Field trip.mov', [], { kind: null, problem: 'type' }),
  file('drive-world-atlas', 'World atlas.pdf', [], { problem: 'too_big' }),
  file('drive-worksheet-7', 'Worksheet 7.pdf', ['1. Solve 3x + 4 = 19.', '2. Draw the graph of y = 2x - 1.']),
];
