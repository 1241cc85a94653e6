import { API_URL } from '@/lib/backend/requests';
import { ensureToken } from '@/lib/backend/tokens';
import { passingFolder } from '@/lib/documents/passingFolders';
import { shareFile } from '@/lib/documents/share/shareFile';
import { files } from '@/platform/files';

/** What the export of a full summary or a map works with. */
export interface SummaryExportPorts {
  /** A usable token. Fails when none can be had. */
  token(): Promise<string>;
  apiUrl: string;
  /** Empties the exports' folder and returns its address, with a slash at its end. */
  folder(): Promise<string>;
  /** Brings the file, and returns the reply's status. */
  download(from: string, file: string, headers: Record<string, string>): Promise<number>;
  /** Opens the system's share sheet. */
  share(file: string, title: string): Promise<void>;
}

/** What the export of an answer, a quiz or a card set works with. */
export interface FileExportPorts extends Pick<SummaryExportPorts, 'token' | 'apiUrl' | 'folder' | 'share'> {
  /** Has the backend draw the file, writes it, and returns the reply's status. A refusal writes nothing. */
  post(address: string, body: unknown, file: string, headers: Record<string, string>): Promise<number>;
  writeText(file: string, text: string): Promise<void>;
}

/** A folder holds nothing but its latest export. */
async function emptied(folder: string): Promise<string> {
  await files.remove(folder);
  await files.makeFolder(folder);
  return folder;
}

export const summaryExportPorts: SummaryExportPorts = {
  token: ensureToken,
  apiUrl: API_URL,
  folder: () => emptied(passingFolder('summary-pdf')),
  download: async (from, file, headers) => (await files.download(from, file, headers)).status,
  share: shareFile,
};

export const fileExportPorts: FileExportPorts = {
  token: ensureToken,
  apiUrl: API_URL,
  folder: () => emptied(passingFolder('file-export')),
  async post(address, body, file, headers) {
    const reply = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) });
    if (reply.ok) await files.write(file, new Uint8Array(await reply.arrayBuffer()));
    return reply.status;
  },
  writeText: files.write,
  share: shareFile,
};

const NAME_LENGTH = 80;

/** A file's name from its title: letters, digits, spaces and hyphens of any script. */
export function fileName(title: string | null | undefined, fallback: string, extension: string): string {
  const words = (title ?? '')
    .replace(/[^\p{L}\p{N}\s-]/gu, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, NAME_LENGTH)
    // Half a character at the cut would make the name unusable.
    .replace(/[\uD800-\uDBFF]$/, '');
  return `${words || fallback}.${extension}`;
}
