import {
  getRecordingPlaybackUrl,
  getRecordingTranscript,
  listRecordingTranscripts,
} from '@/lib/backend/recordings';
import { shareFile } from '@/lib/documents/share/shareFile';
import { files } from '@/platform/files';
import { loadLocalRecordingFiles, localRecordingFileExists } from '../parts/localRecordingFiles';
import { localUriFor } from '../parts/localRecordings';
import { clearShareFolder, emptyShareFolder } from './shareFolder';
import type { ShareAudioPorts, SharePorts, ShareTranscriptPorts } from './shareRecording';

const sharePorts: SharePorts = {
  emptyFolder: emptyShareFolder,
  removeFolder: clearShareFolder,
  share: shareFile,
};

export const shareAudioPorts: ShareAudioPorts = {
  ...sharePorts,
  async localFile(recordingId) {
    const uri = localUriFor(await loadLocalRecordingFiles(), recordingId);
    return uri && (await localRecordingFileExists(uri)) ? uri : null;
  },
  signedUrl: async (recordingId) => (await getRecordingPlaybackUrl(recordingId)).url,
  copy: files.copy,
  async download(from, to, onProgress) {
    const { status } = await files.download(from, to, undefined, onProgress);
    if (status < 200 || status > 299) throw new Error(`download ${status}`);
  },
};

export const shareTranscriptPorts: ShareTranscriptPorts = {
  ...sharePorts,
  list: listRecordingTranscripts,
  read: getRecordingTranscript,
  writeText: files.write,
};
