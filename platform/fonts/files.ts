/** The font files that ship with the app, by the name of their face. */
export const fontFiles = {
  'AtkinsonHyperlegibleNext-Regular': require('../../assets/fonts/easy-reading/AtkinsonHyperlegibleNext-Regular.ttf'),
  'AtkinsonHyperlegibleNext-Bold': require('../../assets/fonts/easy-reading/AtkinsonHyperlegibleNext-Bold.ttf'),
  'Lexend-Regular': require('../../assets/fonts/easy-reading/Lexend-Regular.ttf'),
  'Lexend-Bold': require('../../assets/fonts/easy-reading/Lexend-Bold.ttf'),
  'OpenDyslexic-Regular': require('../../assets/fonts/easy-reading/OpenDyslexic-Regular.otf'),
  'OpenDyslexic-Bold': require('../../assets/fonts/easy-reading/OpenDyslexic-Bold.otf'),
  // Glyphs. Their components look for them under these names.
  feather: require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Feather.ttf'),
  ionicons: require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf'),
  'material-community': require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialCommunityIcons.ttf'),
};

export type FontFace = keyof typeof fontFiles;
