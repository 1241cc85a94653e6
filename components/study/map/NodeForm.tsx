import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { type CatalogueKey, t } from '@/i18n';
import type { MapState, MapStyle, NodePlace } from '@/lib/study/map/conceptMap';
import { MAP_COLOURS, MAP_INKS } from '@/lib/study/map/mapColours';
import { hasLink, mapEdit, type NodeFields, nodeFields, saveMapEdit } from '@/lib/study/map/mapEdit';
import type { Scheme } from '@/lib/theme/scheme';
import { fitToText } from '@/platform/growingField';
import { SheetButton } from './SheetButton';

interface NodeFormProps {
  place: NodePlace;
  style: MapStyle;
  itemId: number;
  scheme: Scheme;
  onEdited: (state: MapState) => void;
  onDone: () => void;
}

const CAPTIONS = {
  label: 'map.edit_label',
  link: 'map.edit_link',
  text: 'map.edit_text',
} as const satisfies Record<keyof NodeFields, CatalogueKey>;

/** Changes what a concept says. */
export function NodeForm({ place, style, itemId, scheme, onEdited, onDone }: NodeFormProps) {
  const [written, setWritten] = useState(() => nodeFields(place, style));
  const [saving, setSaving] = useState(false);
  const { quiet, controlInk, controlSub } = MAP_COLOURS[scheme];
  const look = { fill: quiet, ink: controlInk };
  const fields = hasLink(place, style) ? (['label', 'link', 'text'] as const) : (['label', 'text'] as const);

  const explanation = useRef<TextInput>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies(written.text): the field grows with it
  useLayoutEffect(() => fitToText(explanation.current), [written.text]);

  const pending = useRef(false);
  async function save() {
    const edit = mapEdit(place, style, written);
    if (!edit) return onDone();
    if (pending.current) return;
    pending.current = true;
    setSaving(true);
    const changed = await saveMapEdit(itemId, edit);
    pending.current = false;
    setSaving(false);
    if (!changed) return;
    onEdited(changed);
    onDone();
  }

  return (
    <>
      {fields.map((field) => (
        <View key={field} style={styles.field}>
          <Text style={[styles.caption, { color: controlSub }]}>{t(CAPTIONS[field])}</Text>
          <TextInput
            ref={field === 'text' ? explanation : undefined}
            aria-label={t(CAPTIONS[field])}
            value={written[field]}
            onChangeText={(text) => setWritten((before) => ({ ...before, [field]: text }))}
            multiline={field === 'text'}
            style={[
              styles.input,
              field === 'text' && styles.long,
              { backgroundColor: quiet, color: controlInk },
            ]}
          />
        </View>
      ))}
      <View style={styles.actions}>
        <SheetButton
          {...look}
          label={t('map.cancel')}
          icon="x"
          iconColor={controlInk}
          // What has been sent can't be taken back.
          disabled={saving}
          onPress={onDone}
        />
        <SheetButton
          {...look}
          label={t('map.save')}
          icon="check"
          iconColor={MAP_INKS.act}
          busy={saving}
          onPress={save}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  caption: { fontSize: 13, fontWeight: '600' },
  input: { minHeight: 48, paddingHorizontal: 14, paddingVertical: 12, borderRadius: 14, fontSize: 16 },
  long: { minHeight: 96, lineHeight: 22, textAlignVertical: 'top' },
  actions: { flexDirection: 'row', gap: 8 },
});
