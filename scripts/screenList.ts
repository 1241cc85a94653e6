import type { Locator, Page } from '@playwright/test';
import { type Backend, DEMO_EMAIL } from '../dev-backend';
import { withVoice } from '../tests/device';
import { attachSome, openAttachMenu, readAboutFailedPhoto, sendSome } from './attachmentStates';
import { answered, connected, phoneConnected } from './connectorStates';
import { failPdf, readPdf, shareMixed, sharePhotos } from './documentStates';
import { closeFailure, lessonPage, makeSummary, openForListening, openSummarySheet } from './lessonStates';

export interface Picture {
  name: string;
  path: string;
  /** The student who is signed in; nobody when left out. */
  student?: 'demo';
  /** What happens before the picture is taken: a menu opened, a field filled. */
  before?: (page: Page, backend: Backend) => Promise<void>;
}

/** Every screen of the app, each in its telling states. A new screen joins here. */
export const PICTURES: readonly Picture[] = [
  { name: 'welcome', path: '/welcome' },
  { name: 'sign-in', path: '/sign-in' },
  { name: 'sign-in-unconfirmed', path: '/sign-in', before: signInUnconfirmed },
  { name: 'sign-up', path: '/sign-up' },
  { name: 'sign-up-countries', path: '/sign-up', before: openCountries },
  { name: 'sign-up-wait', path: '/sign-up', before: signUp },
  { name: 'finish-signup', path: '/finish-signup' },
  { name: 'forgot-password', path: '/forgot-password?email=ada%40example.com' },
  { name: 'forgot-password-code', path: '/forgot-password?email=ada%40example.com', before: mistypeCode },
  { name: 'onboarding-subjects', path: '/onboarding-subjects', before: pickSubjects },
  { name: 'all-set', path: '/all-set?subjects=physics,biology,english,calculus' },
  { name: 'settings', path: '/settings', student: 'demo' },
  { name: 'settings-language', path: '/settings', student: 'demo', before: openLanguages },
  { name: 'easy-reading-off', path: '/easy-reading', student: 'demo' },
  { name: 'easy-reading-on', path: '/easy-reading', student: 'demo', before: turnOnEasyReading },
  { name: 'listening', path: '/easy-reading', student: 'demo', before: openListening },
  { name: 'discover-notebook', path: '/discover', student: 'demo' },
  { name: 'discover-flag', path: '/discover', student: 'demo', before: turnStories(1) },
  { name: 'discover-skills', path: '/discover', student: 'demo', before: turnStories(2) },
  { name: 'discover-connectors', path: '/discover', student: 'demo', before: turnStories(3) },
  { name: 'usage-week', path: '/usage', student: 'demo', before: countBy('week') },
  { name: 'usage-day', path: '/usage', student: 'demo', before: countBy('day') },
  { name: 'library', path: '/library', student: 'demo' },
  { name: 'library-classes', path: '/library', student: 'demo', before: fillToday },
  { name: 'library-search', path: '/library', student: 'demo', before: searchFor('de') },
  { name: 'library-search-messages', path: '/library', student: 'demo', before: searchFor('water') },
  { name: 'library-search-nothing', path: '/library', student: 'demo', before: searchFor('xylophone') },
  { name: 'library-search-failed', path: '/library', student: 'demo', before: searchOffline },
  { name: 'library-sort', path: '/library', student: 'demo', before: openSortMenu },
  { name: 'new-subject', path: '/library', student: 'demo', before: nameSubject },
  { name: 'note-menu', path: '/library', student: 'demo', before: holdNote },
  { name: 'note-edit', path: '/library', student: 'demo', before: editNote },
  { name: 'chat-new', path: '/library', student: 'demo', before: openSubject },
  { name: 'chat', path: '/library', student: 'demo', before: openChat },
  { name: 'chat-long-message', path: '/library', student: 'demo', before: writeLongMessage },
  { name: 'chat-quote', path: '/library', student: 'demo', before: holdPassage },
  { name: 'chat-mode-toast', path: '/library', student: 'demo', before: chooseExpert },
  { name: 'chat-limit', path: '/library', student: 'demo', before: reachLimit },
  { name: 'chat-skills', path: '/library', student: 'demo', before: openSkills },
  { name: 'chat-failures', path: '/library', student: 'demo', before: failToAsk },
  { name: 'chat-reading', path: '/library', student: 'demo', before: askAboutFile },
  { name: 'chat-aloud', path: '/library', student: 'demo', before: listenToAnswer },
  { name: 'chat-speak', path: '/library', student: 'demo', before: talkWithTutor },
  { name: 'chat-attach-menu', path: '/library', student: 'demo', before: openAttachMenu },
  { name: 'chat-attachments', path: '/library', student: 'demo', before: attachSome },
  { name: 'chat-attachment-failed', path: '/library', student: 'demo', before: readAboutFailedPhoto },
  { name: 'chat-attachments-sent', path: '/library', student: 'demo', before: sendSome },
  { name: 'chat-report', path: '/library', student: 'demo', before: reportAnswer },
  { name: 'pdf', path: '/library', student: 'demo', before: readPdf },
  { name: 'pdf-failed', path: '/library', student: 'demo', before: failPdf },
  { name: 'share-photos', path: '/library', student: 'demo', before: sharePhotos },
  { name: 'share-mixed', path: '/library', student: 'demo', before: shareMixed },
  { name: 'chat-recording', path: '/library', student: 'demo', before: recordLesson },
  { name: 'chat-lessons', path: '/library', student: 'demo', before: showLessons },
  {
    name: 'answer-graph',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('img', { name: /(shaded|ombreggiata)$/ })),
  },
  {
    name: 'answer-timeline',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByText('The Bastille falls')),
  },
  {
    name: 'answer-code',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('button', { name: /^(Copy code|Copia il codice)$/ })),
  },
  {
    name: 'answer-cards',
    path: '/library',
    student: 'demo',
    before: readAnswer((page) => page.getByRole('button', { name: /^Squares, / })),
  },
  { name: 'cards', path: '/library', student: 'demo', before: openCards },
  { name: 'cards-back', path: '/library', student: 'demo', before: turnCard },
  { name: 'cards-results', path: '/library', student: 'demo', before: finishCards },
  { name: 'cards-lost', path: '/cards?token=old', student: 'demo' },
  { name: 'quiz', path: '/library', student: 'demo', before: openQuiz },
  { name: 'quiz-answered', path: '/library', student: 'demo', before: answerQuiz },
  { name: 'quiz-results', path: '/library', student: 'demo', before: finishQuiz },
  { name: 'notebook', path: '/library', student: 'demo', before: openNotebook() },
  { name: 'notebook-materials', path: '/library', student: 'demo', before: openNotebook(/^Materi/) },
  {
    name: 'notebook-practice',
    path: '/library',
    student: 'demo',
    before: openNotebook(/^(Practice|Esercizi)/),
  },
  { name: 'notebook-quiz', path: '/library', student: 'demo', before: choosePractice },
  { name: 'notebook-empty', path: '/library', student: 'demo', before: emptyNotebook(/^Materi/) },
  {
    name: 'notebook-locked',
    path: '/library',
    student: 'demo',
    before: emptyNotebook(/^(Practice|Esercizi)/),
  },
  { name: 'notebook-note', path: '/library', student: 'demo', before: writeMaterial },
  { name: 'resource', path: '/library', student: 'demo', before: readMaterial },
  { name: 'chat-maps', path: '/library', student: 'demo', before: makeMaps },
  { name: 'map', path: '/library', student: 'demo', before: openMap('concept') },
  { name: 'map-mind', path: '/library', student: 'demo', before: openMap('mind') },
  { name: 'map-node', path: '/library', student: 'demo', before: openMap('concept', openConcept) },
  { name: 'map-edit', path: '/library', student: 'demo', before: openMap('concept', editConcept) },
  { name: 'map-export', path: '/library', student: 'demo', before: openMap('mind', exportMap) },
  { name: 'map-menu', path: '/library', student: 'demo', before: openMap('concept', openMapMenu) },
  { name: 'map-failed', path: '/library', student: 'demo', before: openMap('failed') },
  { name: 'topics', path: '/library', student: 'demo', before: openTopics },
  { name: 'topic-menu', path: '/library', student: 'demo', before: holdTopic },
  { name: 'topic-edit', path: '/library', student: 'demo', before: editTopic },
  { name: 'subject-edit', path: '/library', student: 'demo', before: editSubject },
  { name: 'recordings', path: '/recordings', student: 'demo', before: listLessons },
  { name: 'recordings-open', path: '/recordings', student: 'demo', before: openLesson },
  { name: 'recordings-menu', path: '/recordings', student: 'demo', before: holdLesson },
  { name: 'recordings-recording', path: '/recordings', student: 'demo', before: recordAlone },
  { name: 'study', path: '/recordings', student: 'demo', before: lessonPage('study', 'Photo') },
  {
    name: 'study-summary',
    path: '/recordings',
    student: 'demo',
    before: lessonPage('study', 'Dante', makeSummary),
  },
  {
    name: 'study-summary-sheet',
    path: '/recordings',
    student: 'demo',
    before: lessonPage('study', 'Photo', openSummarySheet),
  },
  {
    name: 'transcript',
    path: '/recordings',
    student: 'demo',
    before: lessonPage('transcript', 'Dante', openForListening),
  },
  {
    name: 'transcript-writing',
    path: '/recordings',
    student: 'demo',
    before: lessonPage('transcript', 'Photo'),
  },
  {
    name: 'transcript-failed',
    path: '/recordings',
    student: 'demo',
    before: lessonPage('transcript', 'Bells instead', closeFailure, (lesson) => {
      lesson.transcription_failure = 'nothing_heard';
    }),
  },
  { name: 'timer', path: '/timer', student: 'demo' },
  { name: 'timer-running', path: '/timer', student: 'demo', before: startTimer },
  { name: 'timer-lengths', path: '/timer', student: 'demo', before: openLengths },
  { name: 'timer-own-length', path: '/timer', student: 'demo', before: typeLength },
  { name: 'schedule', path: '/schedule', student: 'demo', before: chooseTuesday },
  { name: 'schedule-editing', path: '/schedule', student: 'demo', before: editSchedule },
  { name: 'schedule-class', path: '/schedule', student: 'demo', before: mistypeTime },
  { name: 'manage-subjects', path: '/manage-subjects', student: 'demo' },
  { name: 'manage-subjects-question', path: '/manage-subjects', student: 'demo', before: askToDeleteSubject },
  { name: 'trash', path: '/trash', student: 'demo' },
  { name: 'trash-selecting', path: '/trash', student: 'demo', before: selectDeleted },
  { name: 'trash-empty', path: '/trash', student: 'demo', before: emptyTrash },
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
  { name: 'trash-unreadable', path: '/trash', student: 'demo', before: loseTrash },
];

async function openSubject(page: Page) {
  await page.getByRole('button', { name: 'Physics', exact: true }).first().click();
  await page.getByRole('textbox', { name: /^(Ask Quolo|Chiedi)/ }).waitFor();
}

async function startTimer(page: Page) {
  await page.getByRole('button', { name: /^(Start|Avvia)$/ }).click();
  await page.waitForTimeout(1500);
}

/** A day that looks the same whenever the pictures are taken. */
async function chooseTuesday(page: Page) {
  await page.getByRole('button', { name: /^(Tue|Mar)$/ }).click();
  await page.getByText(/^(1st Class|1ª lezione)/).waitFor();
}

async function editSchedule(page: Page) {
  await chooseTuesday(page);
  await page.getByRole('button', { name: /^(Edit schedule|Modifica l'orario)$/ }).click();
}

async function mistypeTime(page: Page) {
  await editSchedule(page);
  await page
    .getByRole('button', { name: /^(Edit|Modifica) / })
    .nth(1)
    .click();
  await page.waitForTimeout(500);
  await page.getByRole('textbox').nth(1).fill('25:00');
  await page.getByRole('button', { name: /^(Save Changes|Salva modifiche)$/ }).click();
}

async function openLengths(page: Page) {
  await page.getByRole('button', { name: /^(Choose focus|Scegli la durata)/ }).click();
  await page.waitForTimeout(400);
}

async function typeLength(page: Page) {
  await openLengths(page);
  await page.getByRole('button', { name: /^(Custom duration|Durata personalizzata)$/ }).click();
  await page.getByRole('textbox').first().fill('50');
}

/** An old conversation. */
async function openChat(page: Page, backend: Backend) {
  await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
  const [thread] = backend.student(DEMO_EMAIL).threads;
  await page.goto(`/chat?topicId=${thread?.topic_id}&conversationId=${thread?.id}`);
  await page.getByRole('textbox').waitFor();
  await page.getByRole('img', { name: /tan/ }).waitFor(); // the typesetter comes last
  await page.waitForTimeout(400);
}

async function listenToAnswer(page: Page, backend: Backend) {
  await withVoice(page.context());
  await openChat(page, backend);
  await page
    .getByRole('button', { name: /^(Read aloud|Leggi ad alta voce)$/ })
    .last()
    .click();
  await page.waitForTimeout(1500);
}

async function talkWithTutor(page: Page) {
  await openSubject(page);
  await page.getByRole('button', { name: 'Speak', exact: true }).click();
  await page.getByRole('button', { name: /^(Tap to interrupt|Tocca per interrompere)$/ }).waitFor();
  await page.waitForTimeout(1500);
}

/** The microphone is on in a new chat. */
async function recordLesson(page: Page) {
  await openSubject(page);
  await page.getByRole('button', { name: /^(Record|Registra)$/ }).click();
  await page.getByRole('timer').waitFor();
  await page.waitForTimeout(2500);
}

/** The cards of lessons that stand differently. */
async function showLessons(page: Page, backend: Backend) {
  const student = backend.student(DEMO_EMAIL);
  const [thread] = student.threads;
  const [lesson] = student.recordings;
  if (!thread || !lesson) return;
  const { topic_id } = thread;
  const plain = { ...lesson, topic_id, transcripts: [], trashed_at: null, failure_code: null };
  const states = [
    {},
    { trashed_at: lesson.created_at },
    { failure_code: 'empty' },
    { transcripts: [{ resource_id: 1, created_at: lesson.created_at, content: '' }] },
  ];
  student.recordings.push(...states.map((state, place) => ({ ...plain, ...state, id: 90_001 + place })));
  const said = { role: 'user' as const, content: '', created_at: lesson.created_at, source: 'recording' };
  thread.messages = [0, 1, 2, 3, 4].map((place) => ({
    ...said,
    id: 91_000 + place,
    recording_id: 90_000 + place,
  }));
  await page.goto(`/chat?topicId=${topic_id}&conversationId=${thread.id}`);
  await page.getByRole('button', { name: /^(Transcribe|Trascrivi)$/ }).waitFor();
}

/** An answer that has every form, at one of its places. */
function readAnswer(placeIn: (page: Page) => Locator) {
  return async (page: Page, backend: Backend) => {
    const video = backend.student(DEMO_EMAIL).materials.find(({ moments }) => moments.length > 0);
    await page.goto(`/chat?topicId=${video?.topic_id}`);
    await ask(page, '#blocks #fast');
    const place = placeIn(page).last();
    await place.waitFor({ state: 'attached' });
    await page.waitForTimeout(1500); // graphs and pictures arrive
    await place.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    await page.waitForTimeout(500);
  };
}

async function openCards(page: Page, backend: Backend) {
  const cards = page.getByRole('button', { name: /^Squares, / }).last();
  await readAnswer(() => cards)(page, backend);
  await cards.click();
  await page.getByRole('button', { name: /^(Reveal answer|Mostra la risposta)$/ }).waitFor();
}

async function turnCard(page: Page, backend: Backend) {
  await openCards(page, backend);
  await page.getByRole('button', { name: /^(Reveal answer|Mostra la risposta)$/ }).click();
}

async function finishCards(page: Page, backend: Backend) {
  await openCards(page, backend);
  const done = page.getByRole('button', { name: /^(Done|Fatto)$/ });
  for (let card = 0; !(await done.isVisible()); card++) {
    const mark = card % 2 ? /^(Understood|Capita)/ : /^(Not understood|Non capita)/;
    await page.getByRole('button', { name: mark }).click();
    await page.waitForTimeout(400);
  }
}

async function openQuiz(page: Page, backend: Backend) {
  const quiz = page.getByRole('button', { name: /^Quiz: / }).last();
  await readAnswer(() => quiz)(page, backend);
  await quiz.click();
  await page.getByRole('button', { name: /^A\. / }).waitFor();
}

async function answerQuiz(page: Page, backend: Backend) {
  await openQuiz(page, backend);
  await page.getByRole('button', { name: /^A\. / }).click();
}

async function finishQuiz(page: Page, backend: Backend) {
  await openQuiz(page, backend);
  const done = page.getByRole('button', { name: /^(Done|Fatto)$/ });
  const next = page.getByRole('button', { name: /^(Next question|See results|Prossima|Vedi)/ });
  while (!(await done.isVisible())) {
    await page.getByRole('button', { name: /^A\. / }).click();
    await next.click();
    await page.waitForTimeout(200);
  }
}

/** Those of the chat's subject; beside a wide chat they are there already. */
/** Of the topic that has something of everything. */
function openNotebook(tab?: RegExp) {
  return async (page: Page, backend: Backend) => {
    await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
    const student = backend.student(DEMO_EMAIL);
    const topic = student.topics.find(({ title }) => title === 'Photosynthesis');
    const thread = student.threads.find(({ topic_id }) => topic_id === topic?.id);
    await page.goto(`/chat?topicId=${topic?.id}&conversationId=${thread?.id}`);
    await page.getByRole('button', { name: /^(Notebook|Study|Quaderno|Studio)$/ }).click();
    if (tab) await page.getByRole('tab', { name: tab }).click();
    await page.waitForTimeout(700);
  };
}

/** Of a topic in which nothing has been written or added yet. */
function emptyNotebook(tab: RegExp) {
  return (page: Page, backend: Backend) => {
    const student = backend.student(DEMO_EMAIL);
    student.materials = [];
    student.practice = [];
    for (const thread of student.threads) thread.messages = [];
    return openNotebook(tab)(page, backend);
  };
}

async function choosePractice(page: Page, backend: Backend) {
  await openNotebook(/^(Practice|Esercizi)/)(page, backend);
  await page.getByRole('button', { name: /^Quiz, / }).click();
  await page.waitForTimeout(500);
}

async function writeMaterial(page: Page, backend: Backend) {
  await openNotebook(/^Materi/)(page, backend);
  await page.getByRole('button', { name: /^(Text notes|Appunti)/ }).click();
  await page
    .getByRole('textbox', { name: /^(Paste|Incolla)/ })
    .fill('Chlorophyll\nabsorbs red and blue light');
  await page.waitForTimeout(300);
}

async function readMaterial(page: Page, backend: Backend) {
  await openNotebook(/^Materi/)(page, backend);
  await page.getByRole('button', { name: /^Where the oxygen/ }).click();
  await page.getByText(/moment/).waitFor();
  await page.waitForTimeout(400);
}

/** Three maps in a chat: one that failed, one that is there, and one that is being made. */
async function makeMaps(page: Page, backend: Backend) {
  const { topics, threads } = backend.student(DEMO_EMAIL);
  const topic = topics.find(({ title }) => title === 'Photosynthesis');
  const thread = threads.find(({ topic_id }) => topic_id === topic?.id);
  const token = backend.signIn(DEMO_EMAIL).access_token;
  for (const [minutes, message] of ['#failed', 'photosynthesis', 'photosynthesis'].entries()) {
    backend.setClock(() => Date.now() + minutes * 60_000);
    await fetch(`${backend.url}/api/chat/concept-map`, {
      method: 'POST',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ topic_id: topic?.id, conversation_id: thread?.id, message, style: 'mind' }),
    });
  }
  const { ready_at: ready = '' } = backend.student(DEMO_EMAIL).practice.at(-1) ?? {};
  backend.setClock(() => Date.parse(ready) - 1);
  await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
  await page.goto(`/chat?topicId=${topic?.id}&conversationId=${thread?.id}`);
  await page.getByRole('button', { name: /(Making the map…|Creazione della mappa…)$/ }).waitFor();
  await page.waitForTimeout(1500);
}

/** A map of the demo student's, and what is then done with it. */
function openMap(kind: 'concept' | 'mind' | 'failed', then?: (page: Page) => Promise<void>) {
  return async (page: Page, backend: Backend) => {
    const item = backend.student(DEMO_EMAIL).practice.find((made) => made.kind === 'map');
    if (!item) throw new Error('The demo student has no map.');
    if (kind === 'mind') item.content = JSON.stringify({ ...JSON.parse(item.content), style: 'mind' });
    if (kind === 'failed') item.failure = "Quolo couldn't reach the AI model just now.";
    const place = `item=${item.id}&conversation=1&sub=${encodeURIComponent('Biology · Photosynthesis')}`;
    await page.getByRole('button', { name: 'Physics', exact: true }).first().waitFor();
    await page.goto(`/map?${place}`);
    await page.getByRole('button', { name: /^(Photosynthesis|Try again|Riprova)$/ }).waitFor();
    await then?.(page);
    await page.waitForTimeout(700);
  };
}

async function openConcept(page: Page) {
  await page.getByRole('button', { name: 'Chlorophyll' }).click();
}

async function editConcept(page: Page) {
  await page.getByRole('button', { name: /Calvin cycle$/ }).click();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).click();
}

async function exportMap(page: Page) {
  await page.getByRole('button', { name: /^(Export|Esporta)$/ }).click();
}

async function openMapMenu(page: Page) {
  await page.getByRole('button', { name: /^(More|Altro)$/ }).click();
}

async function openTopics(page: Page, backend: Backend) {
  await openChat(page, backend);
  const title = page.getByRole('button', { name: /(change topic|cambia argomento)$/ });
  if (await title.isVisible()) await title.click();
  await page.getByRole('button', { name: 'Pendulum lab report' }).waitFor();
  await page.waitForTimeout(600);
}

async function holdTopic(page: Page, backend: Backend) {
  await openTopics(page, backend);
  await page.getByRole('button', { name: 'Pendulum lab report' }).hover();
  await page.mouse.down();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).waitFor();
  await page.waitForTimeout(300); // the menu has opened
}

async function editTopic(page: Page, backend: Backend) {
  await holdTopic(page, backend);
  await page.mouse.up();
  await page.getByRole('button', { name: /^(Edit|Modifica)$/ }).click();
}

async function editSubject(page: Page, backend: Backend) {
  await openTopics(page, backend);
  await page.getByRole('button', { name: /^(Edit subject|Modifica materia)$/ }).click();
}

async function writeLongMessage(page: Page, backend: Backend) {
  await openChat(page, backend);
  const lines = Array.from({ length: 8 }, (_, line) => `${line + 1}. m·a = m·g·sin α`);
  await page.getByRole('textbox').fill(lines.join('\n'));
}

async function holdPassage(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page
    .getByText(/^(Put a book|Metti un libro)/)
    .last()
    .click({ delay: 700 });
  await page.getByRole('button', { name: /^(Ask Quolo|Chiedi a Quolo)/ }).click();
  await page.waitForTimeout(500); // the field takes the focus
}

async function chooseExpert(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page.getByRole('radio').last().click();
}

async function reachLimit(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page.getByRole('textbox').fill('And with a lighter crate? #429');
  await page.getByRole('button', { name: /^(Send|Invia)$/ }).click();
  await page
    .getByRole('button', { name: /^(See usage|Vedi)/ })
    .first()
    .waitFor();
  await page.waitForTimeout(600);
}

async function openSkills(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page.getByRole('button', { name: /^(Skill|Stile|Abilità)/ }).click();
  await page.waitForTimeout(500);
}

/** With the finger on the menu's second row. */
async function holdNote(page: Page) {
  const edit = page.getByRole('button', { name: /^(Edit|Modifica)$/ });
  await page.getByRole('button', { name: 'Is zero an even number?' }).hover();
  await page.mouse.down();
  await edit.hover();
  await page.waitForTimeout(300); // the menu has opened
  await edit.hover({ position: { x: 40, y: 20 } });
}

async function editNote(page: Page) {
  await holdNote(page);
  await page.mouse.up();
  await page.getByRole('button', { name: /^(Choose folder|Scegli la cartella)$/ }).click();
}

async function ask(page: Page, question: string) {
  // Beside a wide chat, the topics have a field, too.
  await page.getByRole('textbox', { name: /^(Ask Quolo|Chiedi)/ }).fill(question);
  await page.getByRole('button', { name: /^(Send|Invia)$/ }).click();
}

async function failToAsk(page: Page, backend: Backend) {
  await openChat(page, backend);
  for (const question of ['And with more friction? #500', 'What does my file say of it? #409unread']) {
    await ask(page, question);
    await page.waitForTimeout(1000);
  }
}

async function askAboutFile(page: Page, backend: Backend) {
  await openChat(page, backend);
  await ask(page, 'What does my file say of it? #409');
  await page.getByRole('progressbar').waitFor();
  await page.waitForTimeout(800); // the question rises to the top
}

async function reportAnswer(page: Page, backend: Backend) {
  await openChat(page, backend);
  await page
    .getByRole('button', { name: /^(More|Altro)$/ })
    .last()
    .click();
  await page.getByRole('button', { name: /^(Report|Segnala)$/ }).click();
  await page.getByRole('dialog').getByRole('radio').nth(3).click();
}

async function openLanguages(page: Page) {
  await page.getByRole('button', { name: /^(Language|Lingua)/ }).click();
  await page.waitForTimeout(400);
}

async function turnOnEasyReading(page: Page) {
  await page.getByRole('switch').click();
  await page.waitForTimeout(600); // the typefaces
}

async function openListening(page: Page) {
  await page.getByRole('tab').nth(1).click();
}

function turnStories(pages: number) {
  return async (page: Page) => {
    for (let turned = 0; turned < pages; turned += 1) {
      await page.getByRole('button', { name: /^(Next|Avanti)$/ }).click();
      await page.waitForTimeout(100);
    }
  };
}

function countBy(period: 'day' | 'week') {
  return async (page: Page, backend: Backend) => {
    backend.student(DEMO_EMAIL).plan.period = period;
    await page.reload();
    await page.getByRole('listitem').first().waitFor();
  };
}

/** With the address waiting to be confirmed, and another mail just asked for. */
async function signInUnconfirmed(page: Page, backend: Backend) {
  backend.addStudent({ email: 'ada@example.com', password: 'eight-or-more', confirmed: false });
  await page.locator('input').nth(0).fill('ada@example.com');
  await page.locator('input').nth(1).fill('eight-or-more');
  await page.keyboard.press('Enter');
  await page.getByRole('alert').waitFor();
  await page.getByRole('button', { name: /Resend|Manda/ }).click();
  await page.getByRole('status').waitFor();
}

function searchFor(text: string) {
  return async (page: Page) => {
    await page.getByRole('textbox').first().fill(text);
    await page.waitForTimeout(800); // the pause before chats are searched
  };
}

async function searchOffline(page: Page, backend: Backend) {
  backend.drop('/topics', 10);
  await searchFor('de')(page);
}

/** Whatever the day, with four classes on it. */
async function fillToday(page: Page, backend: Backend) {
  const { account, schedule } = backend.student(DEMO_EMAIL);
  const busy = schedule.week.wed;
  const days = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'];
  const stored = {
    key: `quolo_schedule@${account.id}`,
    week: JSON.stringify(Object.fromEntries(days.map((day) => [day, busy]))),
  };
  await page.evaluate(({ key, week }) => localStorage.setItem(key, week), stored);
  await page.reload();
  await page.getByText('Python club').first().waitFor();
}

async function askToDeleteSubject(page: Page) {
  await page.getByRole('button', { name: /^(Delete|Elimina) Physics$/ }).click();
  await page.getByRole('alertdialog').waitFor();
}

async function selectDeleted(page: Page) {
  await page.getByRole('button', { name: /^(Select|Seleziona)$/ }).click();
  await page.getByRole('checkbox').first().click();
}

async function emptyTrash(page: Page, backend: Backend) {
  const student = backend.student(DEMO_EMAIL);
  student.topics = student.topics.filter((topic) => topic.trashed_at === null);
  student.recordings = [];
  await page.reload();
  await page.getByText(/^(Nothing here|Qui non c)/).waitFor();
}

async function loseTrash(page: Page, backend: Backend) {
  backend.drop('GET /trash', 9);
  await page.reload();
  await page.getByRole('alert').waitFor();
}

async function openCountries(page: Page) {
  await page.getByRole('button', { name: /Country|Paese/ }).click();
}

/** With the account created and its confirmation mail on its way. */
async function signUp(page: Page) {
  const typed = ['ada@example.com', 'eight-or-more', '04', '2008'];
  for (const [place, text] of typed.entries()) await page.locator('input').nth(place).fill(text);
  for (const box of await page.getByRole('checkbox').all()) await box.click({ position: { x: 10, y: 20 } });
  await page.getByRole('button', { name: /Create account|Crea account/ }).click();
  await page.getByRole('status').waitFor();
}

async function pickSubjects(page: Page) {
  for (const place of [0, 3, 4]) await page.getByRole('checkbox').nth(place).click();
}

async function mistypeCode(page: Page) {
  await page.getByRole('button', { name: /Send code|Manda il codice/ }).click();
  await page.getByRole('textbox', { name: /^(Code|Codice)$/ }).fill('123456');
  await page.locator('input[type=password]').fill('eight-or-more');
  await page.getByRole('button', { name: /Save new|Salva la nuova/ }).click();
  await page.getByRole('alert').waitFor();
}

async function openSortMenu(page: Page) {
  await page.getByRole('button', { name: /^(Sort subjects|Ordina)/ }).click();
}

/** With a colour chosen, and the icons on show. */
async function nameSubject(page: Page) {
  await page.getByRole('button', { name: /^(New subject|Nuova materia)$/ }).click();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('textbox').fill('Marine biology');
  await sheet.getByRole('button', { name: /#86E3C3/ }).click();
  await sheet.getByRole('button', { name: /^(Icon|Icona)$/ }).click();
  await sheet.getByRole('button', { name: /leaf$/ }).click();
}

async function listLessons(page: Page) {
  await page.getByRole('button', { name: /^(Open|Apri) Photo/ }).waitFor();
}

async function openLesson(page: Page) {
  await page.getByRole('button', { name: /^(Open|Apri) Photo/ }).click();
  await page.getByRole('slider').waitFor();
}

async function holdLesson(page: Page) {
  await page.getByRole('button', { name: /^(Open|Apri) Dante/ }).click({ button: 'right' });
  await page.getByRole('button', { name: /^(Rename|Rinomina)$/ }).waitFor();
  await page.waitForTimeout(400);
}

async function recordAlone(page: Page) {
  await listLessons(page);
  await page.getByRole('button', { name: /^(Record a lesson|Registra una lezione)$/ }).click();
  await page.getByRole('button', { name: /^(Flag this moment|Segna questo momento)/ }).click();
  await page.waitForTimeout(1500);
}
