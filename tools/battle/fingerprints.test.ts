import { expect, it } from 'vitest';
import { findChangedIds, KIND_NAMES, KINDS } from './balance';
import { type BattleContent, installSourceContent } from './content';
import { createFingerprinter } from './fingerprints';

const content = await installSourceContent(true);

it.each(KIND_NAMES)('%s are as they were when they were weighed', (kind) => {
  expect(findChangedIds(kind, content), 'npm run battle -- --weigh').toEqual([]);
});

const ids = Object.fromEntries(KIND_NAMES.map((kind) => [kind, KINDS[kind].ids()]));
const { levels, floors } = ids;
const making = (of: BattleContent): [string, string][] => {
  const madeOf = createFingerprinter(of);
  return KIND_NAMES.flatMap((kind) =>
    ids[kind].map((id): [string, string] => [`${kind} ${id}`, madeOf(kind, id)]),
  );
};
const before = new Map(making(content));

/** Where these come to. */
function placesOf(...units: number[]): Partial<typeof ids> {
  const comeTo = (table: 'chapterDungeonSetting' | 'chapterTowerSetting', place: number): boolean =>
    content.tables[table].some((one: any) => one.chapter === place && units.includes(one.bornMonster));
  return {
    levels: levels.filter((level) => comeTo('chapterDungeonSetting', level)),
    floors: floors.filter((floor) => comeTo('chapterTowerSetting', floor)),
  };
}

const row = ({ tables }: BattleContent, table: string, id: number): any =>
  tables[table].find((one: any) => one.id === id);
it.each<[string, (all: BattleContent) => void, Partial<typeof ids>]>([
  [
    'the last wave is stronger',
    (all) => (row(all, 'monsterBornTypeSetting', 10).monsterType = '0:9'),
    { levels },
  ],
  [
    'the captain of a level is stronger',
    (all) => row(all, 'chapterDungeonSetting', 357).barrierHpParm++,
    { levels: [35] },
  ],
  ['a boss can take more', (all) => (row(all, 'unitBasicSetting', 3004).hp *= 3), placesOf(3004)],
  [
    'a monster that a boss calls has another blow',
    ({ scripts }) => (scripts['res/battle/skill/20280.json'] = scripts['res/battle/skill/20281.json']),
    placesOf(2028, 3007),
  ],
  ['monsters of the tower learn something else', (all) => row(all, 'skillBase', 7904).skillCD++, { floors }],
  [
    'a hero who is not among those it is weighed with hurts more',
    (all) => row(all, 'unitBasicSetting', 301).atk++,
    { heroes: [301] },
  ],
  ['a hero hurts more', (all) => row(all, 'unitBasicSetting', 304).atk++, { heroes: [304], levels, floors }],
  [
    'a card brings less',
    (all) => (row(all, 'rogueOptionSetting', 2101).effect = '8:0:10:0'),
    { cards: [2101], levels, floors },
  ],
  ['a tactic has another name', (all) => (row(all, 'skillBase', 9004).name = '?'), {}],
])('what moves when %s', (_what, change, moved) => {
  const changed = structuredClone(content);
  change(changed);
  const found = making(changed).flatMap(([one, made]) => (made === before.get(one) ? [] : [one]));
  expect(found).toEqual(KIND_NAMES.flatMap((kind) => (moved[kind] ?? []).map((id) => `${kind} ${id}`)));
});
