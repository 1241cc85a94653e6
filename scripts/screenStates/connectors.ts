import { answered, connected, phoneConnected } from './connectorStates';
import type { Picture } from './picture';

export const CONNECTORS: readonly Picture[] = [
  { name: 'connectors', path: '/connectors', student: 'demo', before: connected({ notion: 'connected' }) },
  { name: 'connectors-lost', path: '/connectors', student: 'demo', before: connected({ notion: 'lost' }) },
  { name: 'connector-calendar', path: '/connector?id=calendar', student: 'demo', before: connected({}) },
  { name: 'connector-calendar-on', path: '/connector?id=calendar', student: 'demo', before: phoneConnected },
  {
    name: 'connector-notion',
    path: '/connector?id=notion',
    student: 'demo',
    before: connected({ notion: 'connected' }),
  },
  { name: 'connector-drive', path: '/connector?id=drive', student: 'demo' },
  {
    name: 'connector-google-calendar',
    path: '/connector?id=gcal',
    student: 'demo',
    before: connected({ calendar: 'connected' }),
  },
  {
    name: 'connector-classroom',
    path: '/connector?id=classroom',
    student: 'demo',
    before: connected({ classroom: 'connected' }),
  },
  {
    name: 'answer-plan',
    path: '/library',
    student: 'demo',
    before: answered('Make me a study plan #fast', /^(Exercises without|Esercizi senza)/),
  },
  {
    name: 'answer-save-notion',
    path: '/library',
    student: 'demo',
    before: answered('#blocks #fast', /^(Save to Notion|Salva su Notion)$/, /^(Save to|Salva su) Notion$/),
  },
  {
    name: 'answer-save-drive',
    path: '/library',
    student: 'demo',
    before: answered('#blocks #fast', /^(Save to|Salva su) Drive$/, /^(Save to|Salva su) Drive$/),
  },
  { name: 'connector-goodnotes', path: '/connector?id=goodnotes', student: 'demo' },
];
