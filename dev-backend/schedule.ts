import { type Calls, Refusal } from './calls';
import { DAYS, emptyWeek, type ScheduledClass, type Week } from './records';
import { type Fields, fieldsOf, isRecord, numberOf, textOf } from './requestFields';
import { timeText } from './service';

export const scheduleCalls: Calls = {
  'GET /schedule': ({ student }) => student.schedule,

  'PUT /schedule': ({ service, student, body }) => {
    student.schedule = { updated_at: timeText(service.now()), week: weekOf(fieldsOf(body)) };
    return student.schedule;
  },

  'POST /sessions': ({ service, student, body }) => {
    const fields = fieldsOf(body);
    const mode = textOf(fields, 'mode', 20);
    if (mode !== 'pomo' && mode !== 'stopwatch')
      throw new Refusal(422, 'A session is "pomo" or "stopwatch".');
    const session = {
      id: service.store.newId(student),
      mode,
      duration_seconds: numberOf(fields, 'duration_seconds'),
      completed: fields.completed === true,
      created_at: timeText(service.now()),
    };
    student.focusSessions.push(session);
    return session;
  },

  'GET /sessions': ({ student, query }) =>
    [...student.focusSessions].reverse().slice(0, Number(query.get('limit') ?? 100)),

  'GET /sessions/summary': ({ student }) => ({
    sessions: student.focusSessions.length,
    seconds: student.focusSessions.reduce((sum, session) => sum + session.duration_seconds, 0),
  }),
};

function weekOf(fields: Fields): Week {
  const week = emptyWeek();
  for (const day of DAYS) {
    const classes = fields[day];
    if (!Array.isArray(classes)) throw new Refusal(422, `The timetable has no list for "${day}".`);
    week[day] = classes.map((value): ScheduledClass => {
      if (!isRecord(value)) throw new Refusal(422, 'A class of the timetable is no record.');
      const time = textOf(value, 'time', 5);
      if (time && !/^([01]\d|2[0-3]):[0-5]\d$/.test(time)) throw new Refusal(422, `"${time}" is no time.`);
      return {
        id: textOf(value, 'id', 100),
        subject: textOf(value, 'subject', 200),
        time,
        room: textOf(value, 'room', 200),
        color: textOf(value, 'color', 20),
      };
    });
  }
  return week;
}
