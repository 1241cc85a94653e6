// Android draws a raised surface with a box shadow: its elevation shadows take neither a colour
// nor an opacity of their own.

type Channels = readonly [red: number, green: number, blue: number, alpha: number];

/** A style fragment; it stands after a surface's own shadow settings, so that it wins. */
export type ShadowStyle = { elevation: 0; boxShadow?: string };

/** Android is the platform of this app, in the browser as well. */
export function isAndroid(): true {
  return true;
}

function hexChannels(colour: string): Channels | null {
  const digits = /^#([0-9a-f]{3}|[0-9a-f]{6}|[0-9a-f]{8})$/i.exec(colour)?.[1];
  if (digits === undefined) return null;
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const byteAt = (start: number) => Number.parseInt(full.slice(start, start + 2), 16);
  return [byteAt(0), byteAt(2), byteAt(4), full.length === 8 ? byteAt(6) / 255 : 1];
}

function rgbChannels(colour: string): Channels | null {
  const list = /^rgba?\(([^)]*)\)$/i.exec(colour)?.[1];
  if (list === undefined) return null;
  const [red = Number.NaN, green = Number.NaN, blue = Number.NaN, alpha = 1] = list
    .split(',')
    .map((piece) => Number.parseFloat(piece));
  if (![red, green, blue].every(Number.isFinite)) return null;
  return [red, green, blue, Number.isFinite(alpha) ? alpha : 1];
}

/** The colour with its alpha multiplied; a text that isn't read as a colour comes back as it is. */
export function withOpacity(colour: string, factor: number): string {
  const text = colour.trim();
  const channels = hexChannels(text) ?? rgbChannels(text);
  if (!channels) return text;
  const [red, green, blue, alpha] = channels;
  const opacity = Math.min(1, Math.max(0, alpha * factor));
  return `rgba(${red},${green},${blue},${Math.round(opacity * 1000) / 1000})`;
}

export function boxShadowFor(colour: string, offsetY: number, opacity: number, radius: number): string {
  return `0px ${offsetY}px ${radius}px ${withOpacity(colour, opacity)}`;
}

export function androidShadow(colour: string, offsetY: number, opacity: number, radius: number): ShadowStyle {
  if (opacity <= 0) return { elevation: 0 };
  return { elevation: 0, boxShadow: boxShadowFor(colour, offsetY, opacity, radius) };
}

/** Takes away a box shadow that the same style set earlier: the flat variants of a surface. */
export function androidNoShadow(): { boxShadow: [] } {
  return { boxShadow: [] };
}

export function androidRaised({ shadow }: { shadow: number }): ShadowStyle {
  return androidShadow('#000000', 3, shadow, 10);
}

/** The shadow of pop-up menus that draw their own ground. */
export const MENU_SHADOW_ANDROID = boxShadowFor('#141428', 8, 0.18, 24);
