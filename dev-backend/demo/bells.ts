/** A quiet sequence of bells as a WAV file, in place of a lesson: something to play, stop and skip through. */
export function bells(seconds: number): Buffer {
  const rate = 8000;
  const samples = Buffer.alloc(seconds * rate);
  const notes = [392, 494, 587, 784, 587, 494];
  for (let at = 0; at < samples.length; at += 1) {
    const time = at / rate;
    const pitch = notes[Math.floor(time) % notes.length] ?? 392;
    const fade = Math.exp(-3 * (time % 1));
    samples[at] = 128 + Math.round(40 * fade * Math.sin(2 * Math.PI * pitch * time));
  }
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20); // uncompressed
  header.writeUInt16LE(1, 22); // one channel
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34); // bits of a sample
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
