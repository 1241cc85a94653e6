import { type Calls, Refusal } from './calls';
import { askConsent, connectedTo, connectionsOf, takeConsent } from './connections';
import type { StudentData } from './records';
import { fieldsOf, filledTextOf } from './requestFields';
import { savedAnswer } from './savedAnswers';

const PAGES = [
  { id: 'school-notes', title: 'School notes', icon: '📚' },
  { id: 'biology', title: 'Biology', icon: '🧬' },
  { id: 'reading-list', title: '', icon: null },
];

function statusOf(student: StudentData) {
  const { notion, saveParent } = connectionsOf(student);
  return {
    enabled: true,
    ...notion,
    workspace_name: notion.connected ? "Ada's notebook" : null,
    save_parent_id: saveParent,
  };
}

export const notionCalls: Calls = {
  'GET /notion/status': ({ student }) => statusOf(student),

  'POST /notion/connect': (call) => askConsent(call, 'notion'),

  'POST /notion/finish': (call) => {
    takeConsent(call);
    return statusOf(call.student);
  },

  'POST /notion/disconnect': ({ student }) => {
    connectionsOf(student).notion = { connected: false, needs_reconnect: false };
    return {};
  },

  'GET /notion/pages': ({ student }) => {
    connectedTo(student, 'notion');
    return { pages: PAGES };
  },

  'POST /notion/save': (call) => {
    const connections = connectedTo(call.student, 'notion');
    const parent = filledTextOf(fieldsOf(call.body), 'parent_page_id', 100);
    if (!PAGES.some(({ id }) => id === parent)) throw new Refusal(409, 'notion_parent');
    connections.saveParent = parent;
    return { url: `https://notion.example.com/${parent}/${savedAnswer(call)}` };
  },
};
