import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';

/**
 * Puts the focus into a form's first field once the form has come to rest. A student who was quicker keeps the field
 * that they chose: the others report their focus.
 */
export function useFirstFocus(delayMs: number) {
  const first = useRef<TextInput>(null);
  const chosen = useRef(false);
  useEffect(() => {
    const timer = setTimeout(() => {
      if (!chosen.current) first.current?.focus();
    }, delayMs);
    return () => clearTimeout(timer);
  }, [delayMs]);
  return {
    first,
    reportFocus: () => {
      chosen.current = true;
    },
  };
}
