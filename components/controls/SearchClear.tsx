import type { ColorValue } from 'react-native';
import { Pressable } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { t } from '@/i18n';

interface SearchClearProps {
  /** The field's text; an empty field has nothing to clear. */
  value: string;
  onClear: () => void;
  color: ColorValue;
}

export function SearchClear({ value, onClear, color }: SearchClearProps) {
  useLanguageUpdates();
  if (value === '') return null;
  return (
    <Pressable
      role="button"
      aria-label={t('panel.search_clear')}
      hitSlop={12}
      onPress={onClear}
      style={({ pressed }) => pressed && { opacity: 0.5 }}
    >
      <Svg width={18} height={18} viewBox="0 0 24 24" aria-hidden>
        {/* A disc with a plus cut out, turned into a cross. */}
        <Path
          fill={color}
          fillRule="evenodd"
          transform="rotate(45 12 12)"
          d="M12 2a10 10 0 1 0 0 20a10 10 0 1 0 0-20zM11 7h2v4h4v2h-4v4h-2v-4h-4v-2h4z"
        />
      </Svg>
    </Pressable>
  );
}
