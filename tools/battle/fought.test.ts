import { expect, it } from 'vitest';
import { MEASURED } from '../../content/world/worth';
import { useBuiltContent } from './content';
import { fought } from './fought';

const content = useBuiltContent();

it('everything was weighed with what fights today', () => {
  expect(fought(content), 'what fights has changed: npm run battle -- --weigh').toBe(MEASURED);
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
  [
    'somebody new joins',
    false,
    ({ tables, scripts }) => {
      const copy = (table: string, id: number, as: number): void =>
        void tables[table].push({ ...tables[table].find((row: any) => row.id === id), id: as });
      copy('heroBasicSetting', 101, 199);
      copy('unitBasicSetting', 101, 199);
      copy('skillBase', 1010, 1990);
      scripts['res/battle/skill/1990.json'] = scripts['res/battle/skill/1010.json'];
    },
  ],
])('%s: moves the scale %s', (_what, moves, change) => {
  const changed = structuredClone(content);
  change(changed);
  expect(fought(changed) !== fought(content)).toBe(moves);
});
