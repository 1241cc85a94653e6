import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { ReadingText } from '@/components/voice/ReadingText';
import { useReadAloud } from '@/components/voice/useReader';
import { t } from '@/i18n';
import { type ConceptMap, type MapState, type NodePlace, nodeSpoken } from '@/lib/study/map/conceptMap';
import { branchColours, MAP_COLOURS, MAP_INKS } from '@/lib/study/map/mapColours';
import { nodeLabelWords } from '@/lib/study/map/mapReading';
import type { Scheme } from '@/lib/theme/scheme';
import { readingDoc } from '@/lib/voice/readingDoc';
import { MapSheet } from './MapSheet';
import { NodeForm } from './NodeForm';
import { LabelMark } from './ReadMarks';
import { SheetButton } from './SheetButton';
import { SheetTop } from './SheetTop';

interface NodeSheetProps {
  map: ConceptMap | null;
  /** The concept that is selected; null for none. */
  place: NodePlace | null;
  itemId: number | null;
  conversationId: number | null;
  /** A lesson is being recorded, or the recording is paused. */
  capturing: boolean;
  /** Marks the word that is being read. */
  highlight: boolean;
  scheme: Scheme;
  folded: ReadonlySet<string>;
  /** A new map is being made. */
  making: boolean;
  onFold: (branchId: string) => void;
  onClose: () => void;
  onEdited: (state: MapState) => void;
  /** Asks the chat a question. */
  onAsk: (question: string) => void;
}

/** A concept of the map: its explanation, and what can be done with it. */
export function NodeSheet({ map, place, ...rest }: NodeSheetProps) {
  const { scheme, onClose } = rest;
  return (
    <MapSheet open={place !== null} onClose={onClose} label={place?.node.label ?? ''} scheme={scheme}>
      {map && place && <Concept key={place.node.id} map={map} place={place} {...rest} />}
    </MapSheet>
  );
}

type ConceptProps = NodeSheetProps & { map: ConceptMap; place: NodePlace };

function Concept(props: ConceptProps) {
  const { map, place, itemId, capturing, highlight, scheme, onClose, onEdited } = props;
  const { node } = place;
  const [editing, setEditing] = useState(false);
  const owner = `mapnode:${itemId ?? 0}:${node.id}`;
  const voice = useReadAloud(owner, nodeSpoken(node), capturing);
  const { controlInk } = MAP_COLOURS[scheme];
  const title = [styles.title, { color: controlInk }];
  const explanation = [styles.text, { color: controlInk }];
  return (
    <>
      <SheetTop scheme={scheme} onClose={onClose}>
        <BranchTag map={map} place={place} scheme={scheme} />
        {!editing && (
          <View role="heading">
            {voice.reading && highlight ? (
              <LabelMark owner={owner} node={node} style={title} />
            ) : (
              <Text style={title}>{node.label}</Text>
            )}
          </View>
        )}
      </SheetTop>
      {editing && itemId !== null ? (
        <NodeForm
          place={place}
          style={map.style}
          itemId={itemId}
          scheme={scheme}
          onEdited={onEdited}
          onDone={() => setEditing(false)}
        />
      ) : (
        <>
          {node.text !== '' &&
            (voice.reading ? (
              <ReadingText
                owner={owner}
                doc={readingDoc(node.text)}
                textStyle={explanation}
                highlight={highlight}
                offset={nodeLabelWords(node)}
              />
            ) : (
              <Text style={explanation}>{node.text}</Text>
            ))}
          <ConceptActions {...props} voice={voice} onEdit={() => setEditing(true)} />
        </>
      )}
    </>
  );
}

/** Names the branch that the concept belongs to, in its colours. */
function BranchTag({ map, place, scheme }: Pick<ConceptProps, 'map' | 'place' | 'scheme'>) {
  const branch = place.kind === 'root' ? null : map.branches[place.branch];
  const { quiet, controlSub } = MAP_COLOURS[scheme];
  const { soft, softInk } =
    place.kind === 'root' ? { soft: quiet, softInk: controlSub } : branchColours(place.branch, scheme);
  return (
    <Text numberOfLines={1} style={[styles.tag, { backgroundColor: soft, color: softInk }]}>
      {branch?.label ?? t('map.root_tag')}
    </Text>
  );
}

interface ActionsProps extends ConceptProps {
  voice: ReturnType<typeof useReadAloud>;
  onEdit: () => void;
}

function ConceptActions(props: ActionsProps) {
  const { map, place, itemId, conversationId, scheme, folded, making, voice } = props;
  const { onFold, onClose, onEdit, onAsk } = props;
  const { quiet, controlInk } = MAP_COLOURS[scheme];
  const look = { fill: quiet, ink: controlInk };
  const branch = place.kind === 'root' ? null : map.branches[place.branch];
  const foldable = branch && branch.children.length > 0 ? branch.id : null;
  const isFolded = foldable !== null && folded.has(foldable);
  return (
    <>
      <View style={styles.actions}>
        {voice.available && (
          <SheetButton
            {...look}
            label={t(voice.reading ? 'map.stop' : 'map.listen')}
            icon={voice.reading ? 'square' : 'headphones'}
            iconColor={MAP_INKS.listen}
            onPress={voice.toggle}
          />
        )}
        <SheetButton
          {...look}
          label={t('map.edit')}
          icon="edit-2"
          iconColor={MAP_INKS.act}
          disabled={making || itemId === null}
          onPress={onEdit}
        />
        {foldable !== null && (
          <SheetButton
            {...look}
            label={t(isFolded ? 'map.unfold' : 'map.fold')}
            icon={isFolded ? 'chevron-down' : 'chevron-up'}
            iconColor={controlInk}
            onPress={() => {
              onFold(foldable);
              onClose();
            }}
          />
        )}
      </View>
      {conversationId !== null && (
        <Pressable
          role="button"
          onPress={() => onAsk(t('map.ask_message', { label: place.node.label }))}
          style={({ pressed }) => [styles.ask, pressed && styles.pressed]}
        >
          <Text style={styles.askLabel}>{t('map.ask')}</Text>
        </Pressable>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  tag: {
    maxWidth: '100%',
    overflow: 'hidden',
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 10,
    fontSize: 12.5,
    lineHeight: 17,
    fontWeight: '700',
  },
  title: { fontSize: 22, lineHeight: 28, fontWeight: '800', letterSpacing: -0.3 },
  text: { fontSize: 16, lineHeight: 24 },
  actions: { flexDirection: 'row', gap: 8 },
  ask: {
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: MAP_INKS.act,
  },
  askLabel: { fontSize: 16, fontWeight: '700', color: '#FFFFFF' },
  pressed: { opacity: 0.7 },
});
