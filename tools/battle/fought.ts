// What fights are made of, without their words and looks: whatever is made otherwise than when it was weighed has moved.

import type { Weighed } from '../../content/world/worth';
import type { TableName } from '../../src/data/rows';
import { hashOf } from '../content/paths';
import type { FightingContent } from './content';

/** Rows of heroes, monsters, skills and cards: with their scripts they are what comes to a fight. */
const COMES: TableName[] = ['unitBasicSetting', 'heroBasicSetting', 'skillBase', 'rogueOptionSetting'];
/** These hold wherever somebody fights. */
const EVERYWHERE: TableName[] = [
  'attributeSetting',
  'heroAttributeStarSetting',
  'skillBuff',
  'unitAttributeStrengthenSetting',
  'unitRepressionSetting',
];
/** These say which cards are offered on levels and floors. */
const OFFERS: TableName[] = ['rogueSpecialRuleSetting', 'unitUnlockSetting'];
type Place = [monsters: TableName, ...common: TableName[]];
/** The monsters of each level or floor, and what holds on all of them. */
const PLACES: Partial<Record<Weighed, Place>> = {
  levels: ['chapterDungeonSetting', 'barrierConstantSetting', 'battlePtSetting', 'monsterBornTypeSetting'],
  floors: ['chapterTowerSetting', 'constantSetting', 'monsterTowerBornTypeSetting', 'towerExtraSkill'],
};
const WORDS = /^(name|des1?|describe|combineDescription|dialogue|icon|unitHead|avatar\w*|coeForce|\w*Cost)$/;
const LOOKS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

/** As text, and all numbers that its texts name. */
function read(value: unknown): { text: string; named: number[] } {
  const named: number[] = [];
  const text = JSON.stringify(value, function (this: { actionType?: string }, key, part) {
    if (WORDS.test(key) || (key === 'actionData' && LOOKS.test(this.actionType ?? ''))) return undefined;
    if (typeof part === 'string') named.push(...(part.match(/\d+/g) ?? []).map(Number));
    return part;
  });
  return { text, named };
}

/** Tells what one of a kind is made of: a level or floor also of all that players may bring. */
export function makings({ tables, scripts }: FightingContent): (kind: Weighed, id: number) => string {
  const rows = (name: TableName): any[] => tables[name];
  const parts = new Map<number, unknown[]>();
  for (const row of COMES.flatMap(rows))
    parts.set(row.id, [...(parts.get(row.id) ?? []), row, scripts[row.timelinePath]]);
  const known = new Map([...parts].map(([id, all]) => [id, read(all)]));
  /** With their skills, and whomever these call. */
  const withAll = (ids: number[]): number[] => {
    const found = new Set(ids.filter((id) => known.has(id)));
    for (const id of found) for (const other of known.get(id)!.named) if (known.has(other)) found.add(other);
    return [...found].sort();
  };
  const sumOf = (ids: number[], ...more: string[]): string =>
    hashOf(...more, ...ids.map((id) => known.get(id)!.text));
  const placeOf = ([name, ...common]: Place, isOwn: (row: { chapter: number }) => boolean) => {
    const own = rows(name).filter(isOwn);
    const { text, named } = read([own, ...common.map(rows)]);
    return { text, monsters: withAll([...named, ...own.map(({ bornMonster }) => bornMonster)]) };
  };
  const ofMonsters = new Set(Object.values(PLACES).flatMap((place) => placeOf(place, () => true).monsters));
  const ofPlayers = withAll([...known.keys()].filter((id) => !ofMonsters.has(id)));
  const everywhere = read(EVERYWHERE.map(rows)).text;
  const offers = read(OFFERS.map(rows)).text;
  return (kind, id) => {
    const place = PLACES[kind];
    if (!place) return sumOf(withAll([id]), everywhere);
    const { text, monsters } = placeOf(place, ({ chapter }) => chapter === id);
    return sumOf(withAll([...ofPlayers, ...monsters]), everywhere, offers, text);
  };
}
