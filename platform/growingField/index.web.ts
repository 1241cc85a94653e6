/** Newer browsers do it by themselves, without a layout of the page at every letter. */
const GROWS_ITSELF = typeof CSS !== 'undefined' && CSS.supports('field-sizing', 'content');

/** Makes a field of several lines as high as its text, within the heights that its style allows. */
export function fitToText(field: unknown): void {
  if (!(field instanceof HTMLTextAreaElement)) return;
  if (GROWS_ITSELF) {
    field.style.setProperty('field-sizing', 'content');
    return;
  }
  // A field never reports less than its own height.
  field.style.height = '0';
  field.style.height = `${field.scrollHeight}px`;
}
