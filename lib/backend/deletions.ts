import { ApiError } from './errors';

export const isGone = (error: unknown): boolean => error instanceof ApiError && error.status === 404;

/** What is there no more has been deleted: by an earlier try whose reply got lost, or on another device. */
export async function deletion(request: Promise<unknown>): Promise<void> {
  try {
    await request;
  } catch (error) {
    if (!isGone(error)) throw error;
  }
}
