import { StyleSheet } from 'react-native';

/** The part of the answer's width that graphs and charts take. */
export const PLOT_WIDTH_RATIO = 0.75;

export const figureStyles = StyleSheet.create({
  /** A graph or a chart with what belongs to it, between two paragraphs. */
  block: { marginTop: 8, marginBottom: 20 },
  /** The figure itself, a placeholder, a legend. */
  narrow: { width: `${100 * PLOT_WIDTH_RATIO}%`, alignSelf: 'center' },
});
