import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { openKeyboard } from '@/platform/keyboard';

/** A dialog is on the screen by then. */
const ON_SCREEN_MS = 130;

interface FirstFocus {
  /** When the form has come to rest. */
  afterMs?: number;
  wanted?: boolean;
}

/**
 * Begins a form with its first field, and with the keyboard up. A student who was quicker keeps the field that they
 * chose: the others report their focus.
 */
export function useFirstFocus({ afterMs = ON_SCREEN_MS, wanted = true }: FirstFocus = {}) {
  const first = useRef<TextInput>(null);
  const chosen = useRef(false);
  useEffect(() => {
    if (!wanted) return;
    const timer = setTimeout(() => {
      if (!chosen.current) openKeyboard(first.current);
    }, afterMs);
    return () => clearTimeout(timer);
  }, [afterMs, wanted]);
  return {
    first,
    reportFocus: () => {
      chosen.current = true;
    },
  };
}
