import type { TextStyle } from 'react-native';
import { type EasyReading, useEasyReading } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { type ConnectorColours, connectorColours, connectorColoursOn } from '@/lib/connectors/connectorLook';
import { faceStyle } from '@/lib/settings/easyFonts';

export type ConnectorWeight = '400' | '600' | '700';

/** The style of a text: its size, its weight and the least line height that it asks for. */
export type ConnectorFont = (
  fontSize: number,
  fontWeight?: ConnectorWeight,
  lineHeight?: number,
) => TextStyle;

export interface ConnectorLook {
  c: ConnectorColours;
  f: ConnectorFont;
  dark: boolean;
}

function fontOf(easy: EasyReading): ConnectorFont {
  return (fontSize, fontWeight = '400', lineHeight) => {
    if (!easy.active) return { fontSize, fontWeight, ...(lineHeight !== undefined && { lineHeight }) };
    const metrics = easy.metrics(fontSize);
    return {
      fontSize,
      lineHeight: Math.max(metrics.lineHeight, lineHeight ?? 0),
      letterSpacing: metrics.letterSpacing,
      fontWeight,
      ...faceStyle(easy.family(fontWeight)),
    };
  };
}

/** The colours and the lettering of the connector screens, which pass them on to everything they show. */
export function useConnectorLook(): ConnectorLook {
  const dark = useTheme().resolved === 'dark';
  const easy = useEasyReading();
  return { c: connectorColoursOn(connectorColours(dark), easy.palette), f: fontOf(easy), dark };
}
