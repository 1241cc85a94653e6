import type { ViewStyle } from 'react-native';

/** The account screens are read and filled in one column, which keeps its width on tablets. */
export const accountColumn: ViewStyle = {
  width: '100%',
  maxWidth: 480,
  alignSelf: 'center',
  paddingHorizontal: 24,
};
