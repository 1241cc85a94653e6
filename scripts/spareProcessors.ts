import { availableParallelism, loadavg } from 'node:os';

/** How many browsers the machine can run beside what it does already. More would only make all of them time out. */
export const spareProcessors = (most: number): number =>
  Math.max(1, Math.min(most, Math.floor(availableParallelism() - (loadavg()[0] ?? 0))));
