import { hexToRgba } from '@/lib/theme/colourMaths';
import type { ThemePalette } from '@/lib/theme/palettes';
import type { Scheme } from '@/lib/theme/scheme';
import { folderTone } from '@/lib/theme/subjectGradients';
import type { TrashRow } from './trashRows';

/** Colours that tell the states of Recently deleted apart. */
export interface TrashColours {
  /** the days left of an urgent row */
  urgent: string;
  /** dot of a topic without a subject */
  noSubjectDot: string;
  recordingDot: string;
  /** ring of a circle that isn't ticked */
  checkBorder: string;
  /** fill and ring of a ticked one */
  checkFill: string;
  checkMark: string;
  rowSelected: string;
  /** the Delete button while nothing is ticked */
  deleteFill: string;
  deleteInk: string;
  /** the Delete button with a selection */
  deleteSolidFill: string;
  deleteSolidInk: string;
}

export function trashColours(palette: ThemePalette, scheme: Scheme): TrashColours {
  if (scheme === 'dark') {
    return {
      urgent: palette.DELETE_RED,
      noSubjectDot: palette.SECTION_LABEL,
      recordingDot: palette.RECORD_CORAL,
      checkBorder: palette.SECTION_LABEL,
      checkFill: palette.ACCENT_INK,
      checkMark: palette.BG_BASE,
      rowSelected: hexToRgba(palette.ACCENT_INK, 0.1),
      deleteFill: hexToRgba(palette.DELETE_RED, 0.16),
      deleteInk: palette.DELETE_RED,
      deleteSolidFill: '#D32F2F',
      deleteSolidInk: '#FFFFFF',
    };
  }
  return {
    urgent: '#D6383E',
    noSubjectDot: '#B9B6C6',
    recordingDot: palette.RECORD_CORAL,
    checkBorder: '#C9C6D4',
    checkFill: '#5856E8',
    checkMark: '#FFFFFF',
    rowSelected: 'rgba(88,86,232,0.07)',
    deleteFill: '#FBE4E6',
    deleteInk: '#D6383E',
    deleteSolidFill: '#D6383E',
    deleteSolidInk: '#FFFFFF',
  };
}

export const deleteButtonColours = (
  colours: TrashColours,
  selected: number,
): { fill: string; ink: string } =>
  selected > 0
    ? { fill: colours.deleteSolidFill, ink: colours.deleteSolidInk }
    : { fill: colours.deleteFill, ink: colours.deleteInk };

export function rowDotColour(row: TrashRow, colours: TrashColours, scheme: Scheme): string {
  if (row.entry.kind === 'recording') return colours.recordingDot;
  if (row.subjectColor === null) return colours.noSubjectDot;
  return scheme === 'dark' ? folderTone(row.subjectColor, 'dark') : row.subjectColor;
}
