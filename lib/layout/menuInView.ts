/**
 * The top of a menu's panel, moved from beside its anchor as little as it takes for all of it to be in view. In a
 * window too low for the panel its first rows stay in view, and the others scroll. All lengths are the host's.
 */
export function menuTopInView(
  beside: { top: number } | { bottom: number },
  panelHeight: number,
  hostHeight: number,
  room: { top: number; bottom: number },
): number {
  const wanted = 'top' in beside ? beside.top : hostHeight - beside.bottom - panelHeight;
  return Math.max(room.top, Math.min(wanted, room.bottom - panelHeight));
}
