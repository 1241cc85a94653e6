/** What a text needs to answer a press that is held. */
export const longPress = (answer: () => void) => ({ onLongPress: answer });
