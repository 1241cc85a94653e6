import createIconSet from '@expo/vector-icons/createIconSet';

/**
 * The glyphs that the app takes from the font of material icons, by their place in it. The package's own component
 * brings the names of all 7,000, which every cold start would have to load.
 */
const PLACES = {
  atom: 0xf0768,
  brain: 0xf09d1,
  dna: 0xf0684,
  pillar: 0xf0702,
  'pin-off-outline': 0xf0930,
  'pin-outline': 0xf0931,
  'scale-balance': 0xf05d1,
};

export const MaterialGlyph = createIconSet(
  PLACES,
  'material-community',
  require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialCommunityIcons.ttf'),
);
