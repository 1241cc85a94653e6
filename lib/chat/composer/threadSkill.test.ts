import { beforeEach, expect, it } from 'vitest';
import { setActiveAccount } from '@/lib/account/activeAccount';
import { held, json, scriptServices, storeSession, tokenOf } from '@/lib/backend/scriptedServices';
import { dialogs } from '@/lib/controls/dialogs';
import { createOpenThread, type ThreadVisit, threadIdFor } from '../thread/openThread';
import type { Skill } from './skills';
import { createThreadSkill } from './threadSkill';

const services = scriptServices();
const thread = (skill: string) => ({ id: 7, skill });
const makeThread = (visit: ThreadVisit) => threadIdFor(visit, async () => 7);

beforeEach(() => {
  storeSession(tokenOf('anna'), 'refresh', 'anna');
  dialogs.set([]);
});

it('keeps the chosen skill in a new thread, whatever the backend lists meanwhile', async () => {
  const saving = held(() => json(thread('socratic')));
  services.answers = {
    'GET /topics/1/conversations': () => json([thread('balanced')]),
    'PATCH /conversations/7/skill': saving.answer,
  };
  const open = createOpenThread(null);
  const { skill, load, choose } = createThreadSkill(open, makeThread);
  const chosen = choose('socratic');
  expect(skill.get()).toBe('socratic');
  await saving.asked;
  expect(open.id.get()).toBe(7);
  await load(1);
  expect(skill.get()).toBe('socratic');
  saving.letGo();
  await chosen;
  expect(skill.get()).toBe('socratic');
});

it.each<Skill[][]>([[['simple']], [['simple', 'socratic']]])(
  'goes back to the skill that the thread has when %s could not be saved, and says so',
  async (chosen) => {
    services.answers = { 'GET /topics/1/conversations': () => json([thread('quick')]) };
    const { skill, load, choose } = createThreadSkill(createOpenThread(7), makeThread);
    await load(1);
    await Promise.all(chosen.map((each) => choose(each)));
    expect(skill.get()).toBe('quick');
    expect(dialogs.get()).toMatchObject(chosen.map(() => ({ title: "Couldn't change the skill" })));
  },
);

it('tells the next student nothing of a skill that could not be saved', async () => {
  await setActiveAccount('anna');
  const saving = held(() => json({}, 503));
  services.answers = { 'PATCH /conversations/7/skill': saving.answer };
  const chosen = createThreadSkill(createOpenThread(7), makeThread).choose('simple');
  await saving.asked;
  await setActiveAccount('ben');
  saving.letGo();
  await chosen;
  expect(dialogs.get()).toEqual([]);
});
