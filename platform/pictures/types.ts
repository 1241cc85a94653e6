/** A picture that ships with the app: what importing its file gives. */
export type PictureFile = number | { uri: string };

export interface PictureProps<Source> {
  source: Source;
  /** Side of the square that it fills, in points. */
  size: number;
  /** The picture can be seen. May be reported more than once. */
  onShown?: () => void;
}
