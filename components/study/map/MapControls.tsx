import { Fragment } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import type { ReadAloud } from '@/components/voice/useReader';
import { t } from '@/i18n';
import { MAP_COLOURS, MAP_INKS } from '@/lib/study/map/mapColours';
import { MAP_CONTROL, type MapChrome } from '@/lib/study/map/mapView';
import type { Scheme } from '@/lib/theme/scheme';
import { FLOAT_SHADOW, FloatButton } from './FloatButton';

interface MapControlsProps {
  scheme: Scheme;
  chrome: MapChrome;
  voice: ReadAloud;
  /** Null while the map can't be exported. */
  onExport: (() => void) | null;
  onZoomIn: () => void;
  onZoomOut: () => void;
  onFit: () => void;
}

/** The column of controls at the map's lower right. */
export function MapControls(props: MapControlsProps) {
  const { scheme, chrome, voice, onExport } = props;
  const { control, controlInk, quiet } = MAP_COLOURS[scheme];
  const zooms = [
    { label: t('map.zoom_in'), icon: 'plus', onPress: props.onZoomIn },
    { label: t('map.zoom_out'), icon: 'minus', onPress: props.onZoomOut },
    { label: t('map.fit'), icon: 'maximize', onPress: props.onFit },
  ] as const;
  return (
    <View style={[styles.column, { bottom: chrome.footGap, right: chrome.columnRight }]}>
      {voice.available && (
        <FloatButton
          label={t(voice.reading ? 'map.stop' : 'map.listen')}
          icon={voice.reading ? 'square' : 'headphones'}
          iconColor={MAP_INKS.listen}
          fill={control}
          onPress={voice.toggle}
        />
      )}
      <FloatButton
        label={t('map.export')}
        icon="download"
        iconColor="#FFFFFF"
        fill={MAP_INKS.act}
        disabled={onExport === null}
        onPress={() => onExport?.()}
      />
      <View style={[styles.zooms, { backgroundColor: control }]}>
        {zooms.map(({ label, icon, onPress }, place) => (
          <Fragment key={icon}>
            {place > 0 && <View style={[styles.rule, { backgroundColor: quiet }]} />}
            <Pressable
              role="button"
              aria-label={label}
              onPress={onPress}
              style={({ pressed }) => [styles.zoom, pressed && styles.pressed]}
            >
              <Glyph name={icon} size={20} color={controlInk} />
            </Pressable>
          </Fragment>
        ))}
      </View>
    </View>
  );
}

interface MapHintProps {
  text: string;
  scheme: Scheme;
  chrome: MapChrome;
}

/** A line at the map's foot. */
export function MapHint({ text, scheme, chrome: { footGap, hintSide } }: MapHintProps) {
  const { linkInk, linkFill } = MAP_COLOURS[scheme];
  return (
    <View style={[styles.hint, { bottom: footGap, left: hintSide, right: hintSide }]}>
      <Text
        textBreakStrategy="balanced"
        style={[styles.hintText, { color: linkInk, backgroundColor: linkFill }]}
      >
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { position: 'absolute', alignItems: 'center', gap: 8, pointerEvents: 'box-none' },
  zooms: { borderRadius: MAP_CONTROL / 2, ...FLOAT_SHADOW },
  zoom: { width: MAP_CONTROL, height: MAP_CONTROL, alignItems: 'center', justifyContent: 'center' },
  rule: { height: 1, marginHorizontal: 10 },
  pressed: { opacity: 0.5 },
  hint: { position: 'absolute', alignItems: 'center', pointerEvents: 'none' },
  hintText: {
    overflow: 'hidden',
    paddingHorizontal: 14,
    paddingVertical: 7,
    borderRadius: 16,
    fontSize: 13,
    lineHeight: 18,
    fontWeight: '600',
    textAlign: 'center',
  },
});
