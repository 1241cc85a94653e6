/** Between the bottom of the status bar and the floating surfaces below it. */
export const TOP_GAP = 8;
export const CARD_HEADER_ROW = 44;
/** Room that a free-form window's own controls take at its top. */
export const WINDOW_CONTROLS = { width: 92, height: 44 } as const;

// Half the height of a floating header, and of a round button in it.
const HALF_HEADER = 27;
const HALF_BUTTON = 20;

export type TopLine = {
  /** Top edge of the floating surfaces. */
  surface: number;
  /** The height on which header buttons are centred. */
  centre: number;
};

export function statusBarBottom(systemTop: number, statusBarHeight: number | null): number {
  const top = Math.max(0, systemTop);
  return statusBarHeight !== null && statusBarHeight > 0 ? Math.min(top, statusBarHeight) : top;
}

export function topLine(barBottom: number, windowed: boolean): TopLine {
  const surface = Math.max(0, barBottom) + TOP_GAP;
  const belowControls = windowed ? WINDOW_CONTROLS.height + TOP_GAP + HALF_BUTTON : 0;
  return { surface, centre: Math.max(surface + HALF_HEADER, belowControls) };
}

/** Top inset of the chat card's content that centres its header row on the line. */
export function cardHeaderInset({ surface, centre }: TopLine): number {
  return Math.max(0, centre - CARD_HEADER_ROW / 2 - surface);
}

/** Top inset of the navigation card's content. */
export function navCardInnerTop({ surface, centre }: TopLine): number {
  return Math.max(0, centre - HALF_HEADER - surface);
}

/** Top padding of the sidebar's brand row that centres its button on the line. */
export function navCardBrandTop({ surface, centre }: TopLine): number {
  return Math.max(0, centre - CARD_HEADER_ROW / 2 - surface);
}

type Size = { width: number; height: number };

/** Whether the app runs in a free-form window; `allowed` says whether the platform has them. */
export function isWindowed(allowed: boolean, window: Size, screen: Size): boolean {
  return allowed && (screen.width - window.width > 1 || screen.height - window.height > 1);
}

export function topInsetClearOfControls(topInset: number, windowed: boolean): number {
  return windowed ? Math.max(topInset, WINDOW_CONTROLS.height) : topInset;
}

export function windowControlsClearance(windowed: boolean, panelDocked: boolean): number {
  return windowed && !panelDocked ? WINDOW_CONTROLS.width + TOP_GAP : 0;
}
