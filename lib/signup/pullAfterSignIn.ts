import { syncSubjectsFromServer } from '@/lib/library/subjects/subjectSync';
import { syncScheduleFromServer } from '@/lib/schedule/scheduleSync';

// Whatever doesn't arrive now is asked for again by the screens that show it.
const ignore = () => {};

/** Starts to fetch the account's timetable and subjects. Resolves at once, so that no screen waits for the network. */
export async function pullAfterSignIn(): Promise<void> {
  void syncScheduleFromServer().catch(ignore);
  void syncSubjectsFromServer().catch(ignore);
}
