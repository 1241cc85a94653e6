import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useStore } from '@/components/controls/useStore';
import { useLateView } from '@/components/start/useLateView';
import { viewedDocument } from '@/lib/documents/viewer/viewedDocument';

const loadViewer = () => import('./DocumentViewer').then((m) => m.DocumentViewer);

const close = () => viewedDocument.set(null);

/** The chat's place for the PDF that was opened. The viewer is loaded with the first one. */
export function OpenedDocument() {
  const opened = useStore(viewedDocument);
  // A chat that lies under another screen stays mounted.
  const doc = useIsFocused() ? opened : null;
  const Viewer = useLateView(loadViewer, { wanted: doc !== null, awaited: doc, giveUp: close });
  // A document belongs to the visit in which it was opened.
  useEffect(() => close, []);
  return Viewer && <Viewer doc={doc} onClose={close} />;
}
