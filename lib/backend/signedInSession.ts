let generation = 0;

/** Called when a sign-out begins and when a student has signed in. Whatever began earlier belongs to somebody else. */
export function turnSession(): void {
  generation += 1;
}

/** Marks the session at the start of a request. The function that it returns says whether it is still the same one. */
export function noteSession(): () => boolean {
  const noted = generation;
  return () => generation === noted;
}

/** Callers that come while an operation runs get its result, unless the session has turned since it started. */
export function createSharedRun<Result>(): (operation: () => Promise<Result>) => Promise<Result> {
  let running: { result: Promise<Result>; sameSession: () => boolean } | null = null;
  return (operation) => {
    if (running?.sameSession()) return running.result;
    const started = { sameSession: noteSession(), result: operation() };
    running = started;
    const empty = () => {
      if (running === started) running = null;
    };
    started.result.then(empty, empty);
    return started.result;
  };
}
