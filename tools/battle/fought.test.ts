import { expect, it } from 'vitest';
import record from '../../content/world/worth.json';
import { useContent } from './content';
import { fought } from './fought';

const content = await useContent(true);

it.each(Object.entries(record))('%s were weighed with what fights today', (_kind, weighing) => {
  expect(weighing.fought, `what fights has changed: npm run battle -- --weigh`).toBe(fought(content));
});

it.each<[string, boolean, (all: any) => void]>([
  ['a wave comes earlier', true, ({ tables }) => tables.battlePtSetting[3].needBattlePt--],
  ['monsters grow faster', true, ({ tables }) => (tables.chapterDungeonSetting[99].hpParm += 0.01)],
  ['a card brings less', true, ({ tables }) => (tables.rogueOptionSetting.at(-1).effect = '8:0:10:0')],
  [
    "a monster's skill hurts more",
    true,
    ({ scripts }) => (scripts['res/battle/skill/20010.json'].data.actionData[0].actionData.expression = '2'),
  ],
  ['a tactic has another name', false, ({ tables }) => (tables.fightSkillBasicSetting[0].name = '?')],
])('%s: what was weighed may have moved: %s', (_what, moves, change) => {
  const changed = structuredClone(content);
  change(changed);
  expect(fought(changed) !== fought(content)).toBe(moves);
});
