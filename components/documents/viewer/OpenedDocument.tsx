import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { showAlert } from '@/lib/controls/dialogs';
import { DOCUMENT_FAILED_MESSAGE } from '@/lib/documents/viewer/documentLoad';
import { viewedDocument } from '@/lib/documents/viewer/viewedDocument';

type Viewer = typeof import('./DocumentViewer').DocumentViewer;

const close = () => viewedDocument.set(null);

/** The chat's place for the PDF that was opened. The viewer is loaded with the first one. */
export function OpenedDocument() {
  const opened = useStore(viewedDocument);
  // A chat that lies under another screen stays mounted.
  const doc = useIsFocused() ? opened : null;
  const [Viewer, setViewer] = useState<Viewer | null>(null);
  const wanted = doc !== null && Viewer === null;
  useEffect(() => {
    if (!wanted) return;
    import('./DocumentViewer').then(
      ({ DocumentViewer }) => setViewer(() => DocumentViewer),
      () => {
        close();
        showAlert(DOCUMENT_FAILED_MESSAGE());
      },
    );
  }, [wanted]);
  // A document belongs to the visit in which it was opened.
  useEffect(() => close, []);
  return Viewer && <Viewer doc={doc} onClose={close} />;
}
