/** The key that people press on a control, where React Native for browsers doesn't listen for it. */
const KEYS: Readonly<Record<string, string>> = {
  link: 'Enter',
  checkbox: ' ',
  switch: ' ',
  radio: ' ',
  tab: ' ',
  option: ' ',
  menuitem: ' ',
};

function press(event: KeyboardEvent): void {
  const { target, key, repeat, defaultPrevented } = event;
  if (!(target instanceof HTMLElement) || repeat || defaultPrevented) return;
  // Links with an address and the browser's own controls answer by themselves.
  if (target.matches('a, button, input, select, textarea')) return;
  if (KEYS[target.getAttribute('role') ?? ''] !== key) return;
  event.preventDefault(); // the space bar would scroll
  target.click();
}

/** Makes links, boxes and switches work with a keyboard. */
export function answerPressKeys(): void {
  window.addEventListener('keydown', press);
}
