import { useLibraryLayout } from '../useSidebarLayout';

/** The small cards are wide enough for their number at the side of its tile; on others it stands below. */
export const useFiguresInLine = (): boolean => useLibraryLayout().tileColumns === 3;
