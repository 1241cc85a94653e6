import { randomBytes } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { StudentData } from './records';
import { openShelf, type Shelf } from './shelf';

export interface Mail {
  to: string;
  subject: string;
  text: string;
  code?: string;
  link?: string;
  sent_at: string;
}

/** Everything that has to survive a restart. Without a folder it lives as long as the process. */
export interface Store {
  /** Signs tokens and addresses; made once for each folder. */
  readonly key: Buffer;
  readonly students: Map<string, StudentData>;
  readonly mails: Mail[];
  readonly shelf: Shelf;
  byEmail(email: string): StudentData | undefined;
  /** A number no record of any student has: ids are shared by all kinds, so a mixed-up id never works by luck. */
  newId(student: StudentData): number;
  save(student: StudentData): void;
  remove(student: StudentData): void;
  saveMails(): void;
  forgetMails(to: string): void;
}

interface StoredStudent {
  /** The highest id given out when this was written, so that ids of deleted records never come back. */
  lastId: number;
  student: StudentData;
}

export function openStore(folder?: string): Store {
  const students = new Map<string, StudentData>();
  let mails: Mail[] = [];
  let key: Buffer = randomBytes(32);
  let lastId = 100;

  const studentsFolder = folder && join(folder, 'students');

  if (folder && studentsFolder) {
    mkdirSync(studentsFolder, { recursive: true });
    const storedKey = readIfThere(join(folder, 'key'));
    if (storedKey) key = Buffer.from(storedKey, 'hex');
    else writeWhole(join(folder, 'key'), key.toString('hex'));
    mails = JSON.parse(readIfThere(join(folder, 'mails.json')) ?? '[]') as Mail[];
    for (const name of readdirSync(studentsFolder)) {
      if (!name.endsWith('.json')) continue;
      const stored = JSON.parse(readFileSync(join(studentsFolder, name), 'utf8')) as StoredStudent;
      students.set(stored.student.account.id, stored.student);
      lastId = Math.max(lastId, stored.lastId);
    }
  }

  const shelf = openShelf(folder && join(folder, 'files'));
  const studentFile = (student: StudentData) =>
    studentsFolder ? join(studentsFolder, `${student.account.id}.json`) : null;

  const saveMails = () => {
    if (folder) writeWhole(join(folder, 'mails.json'), JSON.stringify(mails));
  };

  return {
    key,
    students,
    mails,
    shelf,
    byEmail(email) {
      const wanted = email.trim().toLowerCase();
      return [...students.values()].find((student) => student.account.email === wanted);
    },
    newId(student) {
      // Tests put records of their own into a student's lists, with ids this counter never gave out.
      lastId = Math.max(lastId, highestId(student)) + 1;
      return lastId;
    },
    save(student) {
      const file = studentFile(student);
      // An answer that was still being written when its student deleted the account must not bring the file back.
      if (!file || !students.has(student.account.id)) return;
      writeWhole(file, JSON.stringify({ lastId, student } satisfies StoredStudent));
    },
    remove(student) {
      students.delete(student.account.id);
      for (const material of student.materials) if (material.file) shelf.remove(material.file.key);
      for (const { key } of [...student.attachments, ...student.recordings]) if (key) shelf.remove(key);
      const file = studentFile(student);
      if (file) rmSync(file, { force: true });
    },
    saveMails,
    forgetMails(to) {
      const others = mails.filter((mail) => mail.to !== to);
      mails.splice(0, mails.length, ...others);
      saveMails();
    },
  };
}

function highestId(student: StudentData): number {
  let highest = 0;
  const look = (records: { id: number }[]) => {
    for (const record of records) if (record.id > highest) highest = record.id;
  };
  look(student.topics);
  look(student.threads);
  for (const thread of student.threads) look(thread.messages);
  look(student.materials);
  look(student.attachments);
  look(student.practice);
  look(student.recordings);
  for (const recording of student.recordings) look(recording.flags);
  look(student.focusSessions);
  return highest;
}

function readIfThere(file: string): string | null {
  try {
    return readFileSync(file, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null;
    throw error;
  }
}

/** A reader, or a start after a crash, sees the old file or the new one, never half of one. */
function writeWhole(file: string, text: string): void {
  const unfinished = `${file}.${process.pid}.part`;
  writeFileSync(unfinished, text, { mode: 0o600 });
  renameSync(unfinished, file);
}
