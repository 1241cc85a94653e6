/** Milliseconds between reads of a list that comes back empty: a phone may still be opening its calendars. */
const EMPTY_RETRY_MS = [300, 800, 1500];

export const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Reads a list again, after each wait, as long as it is empty. */
export async function readUntilFound<Item>(read: () => Promise<Item[]>): Promise<Item[]> {
  let found = await read();
  for (const wait of EMPTY_RETRY_MS) {
    if (found.length > 0) break;
    await pause(wait);
    found = await read();
  }
  return found;
}
