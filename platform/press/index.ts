/** A phone takes the press away from what lies under a finger as soon as a gesture begins. */
export const dropPress = (): void => {};
