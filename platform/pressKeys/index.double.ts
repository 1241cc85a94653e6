/** Phones press a control in their own way, with whatever keyboard. */
export function answerPressKeys(): void {}
