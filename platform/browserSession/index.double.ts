/** A test's browser window. */
export const browserSession = {
  /** The addresses that were opened. */
  opened: [] as string[],
  /** Where the page leads in the end; null when the student closes it. */
  end: null as string | null,
  reset() {
    browserSession.opened = [];
    browserSession.end = null;
  },
};

export async function openUntilReturn(address: string, _returnLink: string): Promise<string | null> {
  browserSession.opened.push(address);
  return browserSession.end;
}
