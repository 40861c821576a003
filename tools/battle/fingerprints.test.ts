import { expect, it } from 'vitest';
import type { RowTypes, TableName } from '../../src/data/rows';
import { findChangedIds, ITEM_KINDS, RATING_RULES } from './balance';
import { type BattleContent, installSourceContent } from './content';
import { createFingerprinter } from './fingerprints';

const content = await installSourceContent(true);

it.each(ITEM_KINDS)('%s have not changed since they were last rated', (kind) => {
  expect(findChangedIds(kind, content), 'npm run battle -- --balance').toEqual([]);
});

const ids = Object.fromEntries(ITEM_KINDS.map((kind) => [kind, RATING_RULES[kind].ids()]));
const { levels, floors } = ids;
const computeFingerprints = (battleContent: BattleContent): [string, string][] => {
  const getFingerprint = createFingerprinter(battleContent);
  return ITEM_KINDS.flatMap((kind) =>
    ids[kind].map((id): [string, string] => [`${kind} ${id}`, getFingerprint(kind, id)]),
  );
};
const originalFingerprints = new Map(computeFingerprints(content));

/** Returns the levels and tower floors in which these monsters appear. */
function findAppearances(...unitIds: number[]): Partial<typeof ids> {
  const appearsIn = (table: 'chapterDungeonSetting' | 'chapterTowerSetting', level: number): boolean =>
    content.tables[table].some((row: any) => row.chapter === level && unitIds.includes(row.bornMonster));
  return {
    levels: levels.filter((level) => appearsIn('chapterDungeonSetting', level)),
    floors: floors.filter((floor) => appearsIn('chapterTowerSetting', floor)),
  };
}

const findRow = <Name extends TableName>({ tables }: BattleContent, table: Name, id: number) =>
  (tables[table] as readonly { id?: number }[]).find((row) => row.id === id) as unknown as RowTypes[Name];
it.each<[string, (content: BattleContent) => void, Partial<typeof ids>]>([
  [
    'the last wave changes',
    (content) => (findRow(content, 'monsterBornTypeSetting', 10).monsterType = '0:9'),
    { levels },
  ],
  [
    'the captain of a level is stronger',
    (content) => findRow(content, 'chapterDungeonSetting', 357).barrierHpParm++,
    { levels: [35] },
  ],
  [
    'a boss has more HP',
    (content) => (findRow(content, 'unitBasicSetting', 3004).hp *= 3),
    findAppearances(3004),
  ],
  [
    'a monster that a boss summons has another attack',
    ({ scripts }) => (scripts['res/battle/skill/20280.json'] = scripts['res/battle/skill/20281.json']),
    findAppearances(2028, 3007),
  ],
  [
    'a skill of tower monsters changes',
    (content) => findRow(content, 'skillBase', 7904).skillCD++,
    { floors },
  ],
  [
    'a hero outside the standard team deals more damage',
    (content) => findRow(content, 'unitBasicSetting', 301).atk++,
    { heroes: [301] },
  ],
  [
    'a hero of the standard team deals more damage',
    (content) => findRow(content, 'unitBasicSetting', 304).atk++,
    { heroes: [304], levels, floors },
  ],
  [
    'a card has a smaller effect',
    (content) => (findRow(content, 'rogueOptionSetting', 2101).effect = '8:0:10:0'),
    { cards: [2101], levels, floors },
  ],
  ['a tactic has another name', (content) => (findRow(content, 'skillBase', 9004).name = '?'), {}],
])('finds what needs a new rating when %s', (_what, change, expectedChanges) => {
  const changed = structuredClone(content);
  change(changed);
  const changedEntries = computeFingerprints(changed).flatMap(([entry, fingerprint]) =>
    fingerprint === originalFingerprints.get(entry) ? [] : [entry],
  );
  expect(changedEntries).toEqual(
    ITEM_KINDS.flatMap((kind) => (expectedChanges[kind] ?? []).map((id) => `${kind} ${id}`)),
  );
});
