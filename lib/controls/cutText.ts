/** The text cut to so many characters, as JavaScript counts them. Half an emoji at the cut would be drawn as a box. */
export const cutText = (text: string, most: number): string =>
  text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '');
