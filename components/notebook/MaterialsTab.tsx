import { Pressable, StyleSheet, Text, View } from 'react-native';
import { FittedText } from '@/components/controls/FittedText';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { ADD_TILES, type AddKey, addRow, addRowLabel, addTileCircle } from '@/lib/notebook/kindColours';
import { yourMaterialsLabel } from '@/lib/notebook/materials';
import { NOTEBOOK } from '@/lib/notebook/sheetMeasures';
import { GlyphTile, tileGlyph } from './LeadTile';
import { LessonRow, LocalUploadRow, MaterialRow } from './MaterialRows';
import { useNotebook } from './NotebookContext';
import { ListSlot, SectionLabel } from './TabParts';

export function MaterialsTab() {
  const { notebook, lists } = useNotebook();
  const { materials, uploads, materialsSlot: slot, counts } = lists;
  const uploadRows = uploads.map((upload) => <LocalUploadRow key={upload.key} upload={upload} />);
  return (
    <>
      <SectionLabel label={t('notebook.add')} />
      <View style={styles.tiles}>
        {ADD_TILES.map(({ key, label }) => (
          <AddTile key={key} way={key} label={t(label)} />
        ))}
      </View>
      {!slot.list && uploadRows}
      <ListSlot slot={slot} onRetry={() => void notebook.loadMaterials()}>
        {counts.materials !== null && <SectionLabel apart label={yourMaterialsLabel(counts.materials)} />}
        {counts.materials === 0 ? (
          <EmptyCard />
        ) : (
          <View role="list">
            {uploadRows}
            {materials.map((entry) =>
              entry.kind === 'resource' ? (
                <MaterialRow key={`m${entry.resource.id}`} entry={entry} />
              ) : (
                <LessonRow key={`l${entry.lesson.id}`} entry={entry} />
              ),
            )}
          </View>
        )}
      </ListSlot>
    </>
  );
}

function AddTile({ way, label }: { way: AddKey; label: string }) {
  const { surface, look, add } = useNotebook();
  const { theme, resolved } = useTheme();
  const row = addRow(way);
  const { circle } = NOTEBOOK.addTile;
  return (
    <Pressable
      role="button"
      aria-label={addRowLabel(row)}
      onPress={() => add(way)}
      style={({ pressed }) => [
        styles.tile,
        { backgroundColor: surface.fill, borderColor: surface.border },
        pressed && styles.pressed,
      ]}
    >
      <GlyphTile
        glyph={tileGlyph(row.glyph)}
        {...addTileCircle(way, theme, resolved)}
        size={circle}
        radius={circle / 2}
        glyphSize={18}
      />
      <FittedText numberOfLines={1} minimumFontScale={0.8} style={[styles.tileLabel, { color: look.ink }]}>
        {label}
      </FittedText>
    </Pressable>
  );
}

function EmptyCard() {
  const { look } = useNotebook();
  return (
    <View style={[styles.empty, { borderColor: look.emptyBorder }]}>
      <Text style={[styles.emptyTitle, { color: look.ink }]}>{t('notebook.empty_title')}</Text>
      <Text style={[styles.emptyBody, { color: look.body }]}>{t('notebook.empty_body')}</Text>
    </View>
  );
}

const { addTile, empty } = NOTEBOOK;

const styles = StyleSheet.create({
  pressed: { opacity: 0.6 },
  tiles: { flexDirection: 'row', gap: addTile.gap },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: addTile.labelGap,
    paddingTop: addTile.padTop,
    paddingBottom: addTile.padBottom,
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: addTile.radius,
  },
  tileLabel: { maxWidth: '100%', fontSize: addTile.label, fontWeight: '600' },
  empty: {
    alignItems: 'center',
    gap: empty.gap,
    paddingVertical: empty.padY,
    paddingHorizontal: empty.padX,
    borderWidth: empty.border,
    borderStyle: 'dashed',
    borderRadius: empty.radius,
  },
  emptyTitle: { fontSize: empty.title, fontWeight: '700', textAlign: 'center' },
  emptyBody: { maxWidth: empty.maxWidth, fontSize: empty.body, lineHeight: empty.line, textAlign: 'center' },
});
