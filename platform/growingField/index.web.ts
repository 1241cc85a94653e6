/** Makes a field of several lines as high as its text, within the heights that its style allows. */
export function fitToText(field: unknown): void {
  if (!(field instanceof HTMLTextAreaElement)) return;
  // A field never reports less than its own height.
  field.style.height = '0';
  field.style.height = `${field.scrollHeight}px`;
}
