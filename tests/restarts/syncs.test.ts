import { expect, test } from 'vitest';
import { faultsOnEveryStep, OWN, type Road } from './everyStep';

const ownIn = (stored: unknown): number => JSON.stringify(stored).split(OWN).length - 1;

/** A subject and a class that were added without a connection reach the account with the next syncs. */
const road: Road<void> = {
  outlivesSignOut: true,

  async before(app) {
    app.disconnect();
    await app.saveSelectedSubjects((subjects) =>
      app.withSubjectAdded(subjects, app.makeCustomSubject(OWN, '#5A52FF')),
    );
    const timetable = app.createTimetable();
    timetable.start();
    await app.rest();
    await timetable.change(app.withClassAdded('mon', { subject: OWN, time: '09:30', room: '' }));
  },

  walk: (app) => app.pullAfterSignIn(),

  async count(app) {
    await app.pullAfterSignIn();
    await app.rest();
    return {
      'the subject in the account': ownIn(await app.getSubjects()),
      'the class in the account': ownIn(await app.getSchedule()),
      'the subject on the phone': ownIn(await app.loadSelectedSubjects()),
      'the class on the phone': ownIn(await app.loadSchedule()),
    };
  },
};

test('syncs bring every student their own subjects and classes, whoever signs in meanwhile', async () => {
  expect(await faultsOnEveryStep(road)).toEqual([]);
});
