import { isRecord } from '../requestFields';
import { languageOf } from './chosenAnswer';
import { folded } from './writtenAnswers';

/** The tutor's questions to the phone's calendars, and what it makes of the answers. */

export interface DeviceCall {
  name: 'find_events' | 'find_reminders';
  args: Record<string, string | boolean>;
}

const DAY = 24 * 60 * 60 * 1000;

export function calendarQuestions(message: string, tools: string[], localTime: string): DeviceCall[] {
  const asked = folded(message);
  const today = localTime.slice(0, 10);
  const later = new Date(Date.parse(`${today}T12:00:00Z`) + 7 * DAY).toISOString().slice(0, 10);
  const calls: DeviceCall[] = [];
  if (
    tools.includes('calendar') &&
    /calendar|agenda|appointment|events?\b|am i free|impegn|event[oi]\b|sono liber/.test(asked)
  ) {
    calls.push({ name: 'find_events', args: { from_date: today, to_date: later } });
  }
  if (tools.includes('reminders') && /reminder|to-?do|promemoria/.test(asked)) {
    calls.push({ name: 'find_reminders', args: { due_before: later, include_done: false } });
  }
  return calls;
}

export function calendarAnswer(message: string, answers: unknown[]): string {
  const italian = languageOf(message) === 'it';
  const parts = answers.filter(isRecord).map((answer) => {
    const isEvents = answer.name === 'find_events';
    const found = (isEvents ? answer.events : answer.reminders) ?? [];
    if (answer.error) {
      return italian
        ? 'Non sono riuscita a leggere il calendario del telefono. Controlla il permesso nelle impostazioni.'
        : "I couldn't read your phone's calendar. Check its permission in the settings.";
    }
    if (!Array.isArray(found) || !found.length) {
      if (isEvents)
        return italian
          ? 'Nei prossimi sette giorni non hai impegni.'
          : 'You have nothing planned in the next seven days.';
      return italian ? 'Non hai promemoria in scadenza.' : 'You have no reminders due.';
    }
    const lines = found.filter(isRecord).map((entry) => {
      const when = String(entry.start ?? entry.due ?? '')
        .replace('T', ' ')
        .slice(0, 16);
      return `- **${entry.title}**${when ? ` · ${when}` : ''}`;
    });
    const heading = isEvents
      ? italian
        ? 'Ecco i tuoi impegni dei prossimi sette giorni:'
        : 'Here is what the next seven days hold:'
      : italian
        ? 'Ecco i tuoi promemoria:'
        : 'Here are your reminders:';
    return `${heading}\n\n${lines.join('\n')}`;
  });
  const close = italian
    ? 'Vuoi che ci infiliamo un ripasso? Scrivi *fammi un piano di studio*.'
    : 'Shall we fit some revision in between? Say *make me a study plan*.';
  return [...parts, close].join('\n\n');
}
