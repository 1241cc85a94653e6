import { useState } from 'react';
import { t } from '@/i18n';
import { userMessage } from '@/lib/backend/errors';
import { listRecordings, type Recording } from '@/lib/backend/recordings';
import { uploadTopicFile } from '@/lib/notebook/fileUploads';
import type { AddKey } from '@/lib/notebook/kindColours';
import { addLink, addNote, transcribeIntoTopic } from '@/lib/notebook/notebookChanges';
import type { TopicNotebook } from '@/lib/notebook/topicNotebook';

/** The ways to add a material that ask something first. A file has the phone's own picker. */
export type ComposerMode = Exclude<AddKey, 'pdf'>;

export interface RecordingChoice {
  recordings: readonly Recording[];
  loading: boolean;
  error: string | null;
}

export interface AddMaterial {
  /** Null while nothing is being added. */
  mode: ComposerMode | null;
  note: string;
  setNote: (note: string) => void;
  link: string;
  setLink: (link: string) => void;
  /** The note or link is on its way. */
  saving: boolean;
  choice: RecordingChoice;
  /** The recording that is being written out for the topic. */
  transcribing: number | null;
  start: (way: AddKey) => void;
  close: () => void;
  save: () => void;
  loadRecordings: () => void;
  transcribe: (recordingId: number) => void;
}

/** Adding a material to a topic. A text that has not been added yet is still there the next time. */
export function useAddMaterial(notebook: TopicNotebook): AddMaterial {
  const [opening, setOpening] = useState<{ mode: ComposerMode } | null>(null);
  const [note, setNote] = useState('');
  const [link, setLink] = useState('');
  const [sending, setSending] = useState<{ mode: ComposerMode } | null>(null);
  const [choice, setChoice] = useState<RecordingChoice>({ recordings: [], loading: false, error: null });
  const [transcribing, setTranscribing] = useState<number | null>(null);

  /** What was begun in one opening closes no later one. */
  const closeIf = (ended: typeof opening) => setOpening((present) => (present === ended ? null : present));

  async function send(request: Promise<boolean>, clear: () => void): Promise<void> {
    setSending(opening);
    const added = await request;
    setSending((present) => (present === opening ? null : present));
    if (!added) return;
    clear();
    closeIf(opening);
  }

  function save(): void {
    if (sending !== null && sending === opening) return;
    // What was written on after the text was sent is not part of it.
    const clearSent = (sent: string) => (present: string) => (present === sent ? '' : present);
    if (opening?.mode === 'text' && note.trim() !== '') {
      void send(addNote(notebook, note), () => setNote(clearSent(note)));
    }
    if (opening?.mode === 'link' && link.trim() !== '') {
      void send(addLink(notebook, link), () => setLink(clearSent(link)));
    }
  }

  async function loadRecordings(): Promise<void> {
    setChoice((present) => ({ ...present, loading: present.recordings.length === 0, error: null }));
    try {
      const recordings = (await listRecordings()).filter(({ status }) => status === 'ready');
      setChoice({ recordings, loading: false, error: null });
    } catch (error) {
      setChoice({ recordings: [], loading: false, error: userMessage(error, t('add.recordings_failed')) });
    }
  }

  async function transcribe(recordingId: number): Promise<void> {
    if (transcribing !== null) return;
    setTranscribing(recordingId);
    if (await transcribeIntoTopic(notebook, recordingId)) closeIf(opening);
    setTranscribing(null);
  }

  return {
    mode: opening?.mode ?? null,
    note,
    setNote,
    link,
    setLink,
    saving: sending !== null && sending === opening,
    choice,
    transcribing,
    start(way) {
      if (way === 'pdf') {
        void uploadTopicFile(notebook);
        return;
      }
      if (way === 'recording') void loadRecordings();
      setOpening({ mode: way });
    },
    close: () => setOpening(null),
    save,
    loadRecordings: () => void loadRecordings(),
    transcribe: (recordingId) => void transcribe(recordingId),
  };
}
