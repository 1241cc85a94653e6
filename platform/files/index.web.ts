import type { Files } from './types';

export type { DownloadProgress, FileFacts, Files, OpenFile } from './types';

// A browser gives its pages no file system, but a private storage with folders. Addresses into it look like a phone's.
const ROOT = 'file:///quolo/';

const stepsOf = (address: string): string[] => {
  if (!address.startsWith(ROOT)) throw new Error(`${address} is not among the app's files.`);
  return address
    .slice(ROOT.length)
    .split('/')
    .filter(Boolean)
    .map((step) => decodeURIComponent(step));
};

async function folderAt(steps: readonly string[], create: boolean): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const step of steps) folder = await folder.getDirectoryHandle(step, { create });
  return folder;
}

const missing = (error: unknown): boolean =>
  error instanceof DOMException && (error.name === 'NotFoundError' || error.name === 'TypeMismatchError');

async function fileAt(address: string): Promise<File> {
  // What was picked or shared on this page has an address of its own.
  if (!address.startsWith('file:')) {
    const blob = await (await fetch(address)).blob();
    return new File([blob], '');
  }
  const steps = stepsOf(address);
  const folder = await folderAt(steps.slice(0, -1), false);
  return (await folder.getFileHandle(steps.at(-1) ?? '')).getFile();
}

async function writeTo(address: string, content: string | Uint8Array | Blob): Promise<void> {
  const steps = stepsOf(address);
  const folder = await folderAt(steps.slice(0, -1), true);
  const file = await (await folder.getFileHandle(steps.at(-1) ?? '', { create: true })).createWritable();
  try {
    await file.write(content as FileSystemWriteChunkType);
  } finally {
    await file.close();
  }
}

async function remove(address: string): Promise<void> {
  const steps = stepsOf(address);
  try {
    const folder = await folderAt(steps.slice(0, -1), false);
    await folder.removeEntry(steps.at(-1) ?? '', { recursive: true });
  } catch (error) {
    if (!missing(error)) throw error;
  }
}

async function base64Of(file: Blob): Promise<string> {
  const reader = new FileReader();
  const read = new Promise<string>((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
  });
  reader.readAsDataURL(file);
  const address = await read;
  return address.slice(address.indexOf(',') + 1);
}

export const files: Files = {
  documentFolder: `${ROOT}documents/`,
  cacheFolder: `${ROOT}cache/`,
  async freeSpace() {
    const { quota, usage } = await navigator.storage.estimate();
    return quota === undefined || usage === undefined ? null : quota - usage;
  },
  async facts(address) {
    const steps = stepsOf(address);
    const gone = { exists: false, isFolder: false, size: 0, modified: 0 };
    try {
      const folder = await folderAt(steps.slice(0, -1), false);
      try {
        const file = await (await folder.getFileHandle(steps.at(-1) ?? '')).getFile();
        return { exists: true, isFolder: false, size: file.size, modified: file.lastModified };
      } catch (error) {
        if (!missing(error)) throw error;
        await folder.getDirectoryHandle(steps.at(-1) ?? '');
        return { ...gone, exists: true, isFolder: true };
      }
    } catch (error) {
      if (missing(error)) return gone;
      throw error;
    }
  },
  async list(folder) {
    const names: string[] = [];
    for await (const name of (await folderAt(stepsOf(folder), false)).keys()) names.push(name);
    return names;
  },
  readText: async (file) => (await fileAt(file)).text(),
  readBytes: async (file) => new Uint8Array(await (await fileAt(file)).arrayBuffer()),
  readBase64: async (file) => base64Of(await fileAt(file)),
  async open(file) {
    const bytes = await files.readBytes(file);
    return {
      size: bytes.length,
      read: (offset, length) => bytes.slice(offset, offset + length),
      close() {},
    };
  },
  write: writeTo,
  writeBase64: async (file, base64) =>
    writeTo(file, await (await fetch(`data:application/octet-stream;base64,${base64}`)).blob()),
  copy: async (from, to) => writeTo(to, await fileAt(from)),
  async move(from, to) {
    if (from === to) return;
    await writeTo(to, await fileAt(from));
    await remove(from);
  },
  async makeFolder(folder) {
    await folderAt(stepsOf(folder), true);
  },
  remove,
  async download(from, to, headers, onProgress, stopped) {
    const reply = await fetch(from, { headers, signal: stopped });
    const expected = Number(reply.headers.get('content-length')) || 0;
    let written = 0;
    const counted = new TransformStream<Uint8Array, Uint8Array>({
      transform(piece, onward) {
        written += piece.length;
        onProgress?.(written, expected);
        onward.enqueue(piece);
      },
    });
    await writeTo(to, await new Response(reply.body?.pipeThrough(counted)).blob());
    return { status: reply.status, contentType: reply.headers.get('content-type') ?? '' };
  },
  async show(file) {
    const address = URL.createObjectURL(await fileAt(file));
    return { address, release: () => URL.revokeObjectURL(address) };
  },
};
