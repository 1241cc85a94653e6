import { StyleSheet } from 'react-native';
import { GRID_COLUMNS, GRID_TOP_MARGIN } from '@/lib/library/subjects/subjectSheetLayout';

/** Colours and icons stand in the same columns. */
export const choiceGrid = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginTop: GRID_TOP_MARGIN },
  cell: { width: `${100 / GRID_COLUMNS}%`, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
});
