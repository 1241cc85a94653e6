/** A test's browser window. */
export const browserSession = {
  /** How many windows have been opened, also those that still wait for their page. */
  opened: 0,
  /** Where the page leads in the end; null when the student closes it. */
  end: null as string | null,
  reset() {
    browserSession.opened = 0;
    browserSession.end = null;
  },
};

export async function openUntilReturn(page: Promise<string>, _returnLink: string): Promise<string | null> {
  browserSession.opened += 1;
  await page;
  return browserSession.end;
}
