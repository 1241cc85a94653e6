import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type ArtInks, artInks } from '@/lib/discover/artInks';
import { type StoryFacts, type StoryKey, storyColours } from '@/lib/discover/stories';
import type { Scheme } from '@/lib/theme/scheme';
import { ConnectorsArt } from './ConnectorsArt';
import { FlagArt } from './FlagArt';
import { NotebookArt } from './NotebookArt';
import { SkillsArt } from './SkillsArt';

export const ART_HEIGHT = 240;

interface DiscoverArtProps {
  feature: StoryKey;
  scheme: Scheme;
  facts: StoryFacts;
  style?: StyleProp<ViewStyle>;
}

/** The part of the app that a story talks about, in miniature. Nothing in it can be touched, and nothing is read out. */
export const DiscoverArt = ({ feature, scheme, facts, style }: DiscoverArtProps) => (
  <View aria-hidden style={[styles.picture, { backgroundColor: storyColours[feature][scheme].tint }, style]}>
    <Picture feature={feature} inks={artInks(feature, scheme)} facts={facts} />
  </View>
);

function Picture({ feature, inks, facts }: { feature: StoryKey; inks: ArtInks; facts: StoryFacts }) {
  if (feature === 'notebook') return <NotebookArt inks={inks} />;
  if (feature === 'flag') return <FlagArt inks={inks} />;
  if (feature === 'skills') return <SkillsArt inks={inks} />;
  return <ConnectorsArt inks={inks} facts={facts} />;
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: ART_HEIGHT, borderRadius: 22, overflow: 'hidden', pointerEvents: 'none' },
});
