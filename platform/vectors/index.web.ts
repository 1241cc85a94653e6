import type * as Native from 'react-native-svg';

// A browser draws vectors itself. Going through the library that draws them on phones costs many times as much, which
// shows in an answer with its dozens of formulas.

export const Svg = 'svg' as unknown as typeof Native.Svg;
export const ClipPath = 'clipPath' as unknown as typeof Native.ClipPath;
export const G = 'g' as unknown as typeof Native.G;
export const Path = 'path' as unknown as typeof Native.Path;
export const Rect = 'rect' as unknown as typeof Native.Rect;
export const Text = 'text' as unknown as typeof Native.Text;
