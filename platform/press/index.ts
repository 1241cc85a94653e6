/** A phone takes the press away from what lies under a finger as soon as a gesture begins. */
export const dropPress = (): void => {};

/** What a text needs to answer a press that is held. Without a role of its own, React Native would call it a link. */
export const longPress = (answer: () => void) => ({
  onLongPress: answer,
  accessibilityRole: 'text' as const,
});

/** Phones press a control in their own way, with whatever keyboard. */
export function answerPressKeys(): void {}

/** Phones move a slider with the finger, or through the actions of their screen reader. */
export const adjustWithKeys = (_adjust: (direction: 1 | -1) => void): object => ({});
