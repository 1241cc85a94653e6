let playing = 0;

/** For whatever reads a summary or an answer aloud. Returns the function that says that it has stopped. */
export function holdSummaryPlaying(): () => void {
  let held = true;
  playing += 1;
  return () => {
    if (held) playing -= 1;
    held = false;
  };
}

/** Asked by sounds that would disturb the student's listening. */
export const isSummaryPlaying = (): boolean => playing > 0;
