/**
 * For tests: reads 20,000 characters of each piece repeated, which is as long as answers get, and gives the time of the
 * slowest in milliseconds. It counts the processor's time: the clock would also count what else the machine does.
 */
export function slowestLongInput(pieces: readonly string[], read: (text: string) => void): number {
  const times = pieces.map((piece) => {
    const start = process.cpuUsage();
    read(piece.repeat(20_000 / piece.length));
    return process.cpuUsage(start).user / 1000;
  });
  return Math.max(...times);
}
