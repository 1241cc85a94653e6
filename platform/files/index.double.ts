import type { Files } from './types';

export type { DownloadProgress, FileFacts, Files, OpenFile } from './types';

interface Kept {
  bytes: Uint8Array;
  modified: number;
}

/** A test's phone: its files by their addresses, and the steps that fail. */
export const disk = {
  files: new Map<string, Kept>(),
  free: 10_000_000_000 as number | null,
  /** What the network gives, by address. Without an entry there is no reply. */
  downloads: new Map<string, { status: number; content: string | Uint8Array; contentType?: string }>(),
  /** Runs before every step; throws to make it fail. */
  before: (_step: keyof Files, _address: string): void | Promise<void> => {},
  /** The time of the next change. */
  now: 1,
  reset() {
    disk.files.clear();
    disk.downloads.clear();
    disk.free = 10_000_000_000;
    disk.before = () => {};
    disk.now = 1;
  },
};

const asBytes = (content: string | Uint8Array): Uint8Array =>
  typeof content === 'string' ? new TextEncoder().encode(content) : content;

const folderOf = (address: string): string => (address.endsWith('/') ? address : `${address}/`);

function kept(file: string): Kept {
  const found = disk.files.get(file);
  if (!found) throw new Error(`No such file: ${file}`);
  return found;
}

const inside = (folder: string): string[] =>
  [...disk.files.keys()].filter((address) => address.startsWith(folderOf(folder)));

function put(file: string, content: string | Uint8Array): void {
  disk.files.set(file, { bytes: asBytes(content), modified: disk.now++ });
}

function drop(address: string): void {
  disk.files.delete(address);
  for (const file of inside(address)) disk.files.delete(file);
}

export const files: Files = {
  documentFolder: 'file:///documents/',
  cacheFolder: 'file:///cache/',
  freeSpace: async () => disk.free,
  async facts(address) {
    await disk.before('facts', address);
    const file = disk.files.get(address);
    const isFolder = !file && inside(address).length > 0;
    return {
      exists: !!file || isFolder,
      isFolder,
      size: file?.bytes.length ?? 0,
      modified: file?.modified ?? 0,
    };
  },
  async list(folder) {
    await disk.before('list', folder);
    const names = inside(folder).map((file) => file.slice(folderOf(folder).length).split('/')[0] ?? '');
    if (names.length === 0) throw new Error(`No such folder: ${folder}`);
    return [...new Set(names)].filter(Boolean);
  },
  async readText(file) {
    await disk.before('readText', file);
    return new TextDecoder().decode(kept(file).bytes);
  },
  async readBytes(file) {
    await disk.before('readBytes', file);
    return kept(file).bytes;
  },
  async readBase64(file) {
    await disk.before('readBase64', file);
    return btoa(String.fromCharCode(...kept(file).bytes));
  },
  async open(file) {
    await disk.before('open', file);
    const { bytes } = kept(file);
    return {
      size: bytes.length,
      read: (offset, length) => bytes.slice(offset, offset + length),
      close() {},
    };
  },
  async write(file, content) {
    await disk.before('write', file);
    put(file, content);
  },
  async writeBase64(file, base64) {
    await disk.before('writeBase64', file);
    put(file, Buffer.from(base64, 'base64'));
  },
  async copy(from, to) {
    await disk.before('copy', from);
    put(to, kept(from).bytes);
  },
  async move(from, to) {
    await disk.before('move', from);
    const { bytes } = kept(from);
    drop(from);
    put(to, bytes);
  },
  async makeFolder(folder) {
    await disk.before('makeFolder', folder);
    // An empty name keeps an empty folder in the list of files.
    if (!disk.files.has(folderOf(folder))) put(folderOf(folder), '');
  },
  async remove(address) {
    await disk.before('remove', address);
    drop(address);
  },
  async download(from, to, _headers, onProgress) {
    await disk.before('download', from);
    const reply = disk.downloads.get(from);
    if (!reply) throw new Error('No connection');
    put(to, reply.content);
    onProgress?.(reply.content.length, reply.content.length);
    return { status: reply.status, contentType: reply.contentType ?? '' };
  },
  show: async (file) => ({ address: file, release() {} }),
};
