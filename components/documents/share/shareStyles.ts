import { StyleSheet } from 'react-native';
import { FOLDER_LIST_REACH } from '@/components/library/FolderPicker';
import { createEasyThemedStyles } from '@/components/theme/easyReading';
import { androidShadow } from '@/lib/theme/shadows';

const GAP = 12;
const THUMBNAIL = 72;
const SMALL_THUMBNAIL = 40;

export const useShareStyles = createEasyThemedStyles((theme, _, easy) => {
  const ink = easy?.ink ?? theme.TEXT_PRIMARY;
  const inkSoft = easy?.inkSoft ?? theme.TEXT_SECONDARY;
  const surface = easy?.surface ?? theme.FIELD_TINT;
  const line = easy?.surfaceLine ?? theme.FIELD_BORDER;
  const panel = {
    flexShrink: 1,
    overflow: 'hidden',
    backgroundColor: easy?.ground ?? theme.SHEET_PANEL_FILL,
    ...androidShadow(theme.SHADOW_PLUM, 0, 0.18, 30),
  } as const;
  const centred = { alignItems: 'center', justifyContent: 'center' } as const;
  return StyleSheet.create({
    backdrop: { ...StyleSheet.absoluteFill, backgroundColor: theme.SHEET_SCRIM },
    atFoot: { flex: 1, justifyContent: 'flex-end', zIndex: 1, pointerEvents: 'box-none' },
    inMiddle: { flex: 1, ...centred, padding: 24, zIndex: 1, pointerEvents: 'box-none' },
    sheet: { ...panel, paddingTop: 8, borderTopLeftRadius: 24, borderTopRightRadius: 24 },
    card: { ...panel, width: '100%', maxWidth: 520, paddingTop: 16, borderRadius: 24 },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20, paddingBottom: 12 },
    title: { flex: 1, fontSize: 21, fontWeight: '700', letterSpacing: -0.4, color: ink },
    close: { width: 34, height: 34, borderRadius: 17, ...centred, backgroundColor: theme.CANCEL_FILL },
    content: { gap: GAP, paddingHorizontal: 20, paddingBottom: 16 },
    foot: { gap: 10, paddingHorizontal: 20, paddingTop: 8 },
    busy: { position: 'absolute', right: 20, top: 0, bottom: 0, justifyContent: 'center' },
    note: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12, borderRadius: 14 },
    noteText: { flex: 1, fontSize: 14, lineHeight: 19, fontWeight: '500' },

    preview: {
      gap: 10,
      padding: 14,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: line,
      backgroundColor: surface,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    rowWords: { flex: 1, gap: 2 },
    name: { fontSize: 16, lineHeight: 21, fontWeight: '600', color: ink },
    soft: { fontSize: 14, lineHeight: 19, color: inkSoft },
    words: { fontSize: 15, lineHeight: 21, color: ink },
    badge: { width: 48, height: 56, borderRadius: 10, ...centred },
    smallBadge: { width: SMALL_THUMBNAIL, height: SMALL_THUMBNAIL, borderRadius: 9, ...centred },
    badgeText: { fontSize: 12, fontWeight: '700', color: '#FFFFFF' },
    smallBadgeText: { fontSize: 10, fontWeight: '700', color: '#FFFFFF' },
    iconTile: {
      width: SMALL_THUMBNAIL,
      height: SMALL_THUMBNAIL,
      borderRadius: 9,
      ...centred,
      backgroundColor: theme.ACCENT_SOFT,
    },
    photos: { gap: 8 },
    photo: { width: THUMBNAIL, height: THUMBNAIL, borderRadius: 12, backgroundColor: theme.CANCEL_FILL },
    smallPhoto: {
      width: SMALL_THUMBNAIL,
      height: SMALL_THUMBNAIL,
      borderRadius: 9,
      backgroundColor: theme.CANCEL_FILL,
    },
    leftOut: { opacity: 0.4 },
    mark: {
      position: 'absolute',
      top: 5,
      right: 5,
      width: 22,
      height: 22,
      borderRadius: 11,
      ...centred,
      borderWidth: 1.5,
      borderColor: '#FFFFFF',
      backgroundColor: 'rgba(0,0,0,0.35)',
    },
    markChosen: { borderColor: theme.ACCENT, backgroundColor: theme.ACCENT },

    label: {
      marginTop: 4,
      fontSize: 12,
      fontWeight: '600',
      letterSpacing: 0.5,
      textTransform: 'uppercase',
      color: easy?.inkSoft ?? theme.SECTION_LABEL,
    },
    /** The picker's list of folders lies over the rows below. */
    above: { zIndex: 1 },
    /**
     * Room for that list: Android scrolls no further than the rows, and would leave the last folders below the edge. The
     * gaps above and below are room as well.
     */
    underSubject: { gap: GAP, minHeight: FOLDER_LIST_REACH - 2 * GAP },
    chats: {
      borderRadius: 18,
      borderWidth: 1,
      borderColor: line,
      backgroundColor: surface,
      overflow: 'hidden',
    },
    chat: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 14,
      paddingVertical: 8,
    },
    divided: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: easy?.surfaceLine ?? theme.ROW_DIVIDER,
    },
    pressed: { backgroundColor: theme.ROW_PRESSED },
    dot: { width: 8, height: 8, borderRadius: 4 },
    radio: { width: 22, height: 22, borderRadius: 11, borderWidth: 2, ...centred, borderColor: inkSoft },
    radioOn: { borderColor: theme.ACCENT },
    radioDot: { width: 12, height: 12, borderRadius: 6, backgroundColor: theme.ACCENT },
    message: {
      minHeight: 48,
      maxHeight: 120,
      paddingHorizontal: 14,
      paddingVertical: 13,
      borderRadius: 14,
      borderWidth: 1,
      borderColor: line,
      backgroundColor: easy?.surface ?? theme.FIELD_BG,
      fontSize: 16,
      lineHeight: 21,
      textAlignVertical: 'top',
      color: ink,
    },
  });
});
