// What fights are made of, without their words and looks: whatever is made otherwise than when it was weighed has
// moved.

import type { BalancedKind } from '../../content/world/balance';
import { Unit } from '../../src/data/careers';
import { CardKind } from '../../src/data/levelData';
import type { TableName } from '../../src/data/rows';
import { hashOf } from '../content/paths';
import { TEAMS, TOWER_TEAM } from './campSearch';
import type { BattleContent } from './content';
import { TACTIC_IDS } from './simulatedPlayer';

/** Tables of heroes, monsters, skills and cards: their rows take part in a fight only where they are named. */
const REFERENCED_TABLES: TableName[] = [
  'unitBasicSetting',
  'heroBasicSetting',
  'skillBase',
  'rogueOptionSetting',
];
/** Tables that count in every fight. */
const GLOBAL_TABLES: TableName[] = [
  'attributeSetting',
  'heroAttributeStarSetting',
  'skillBuff',
  'unitAttributeStrengthenSetting',
  'unitRepressionSetting',
];
interface Place {
  /** The monsters of each level or floor, which is named by `chapter`. */
  monsters: TableName;
  /** Tables that count on all levels, or on all floors. */
  common: TableName[];
  /** Who fights there when they are weighed. */
  heroes: number[];
}
const OFFER_TABLES: TableName[] = ['rogueSpecialRuleSetting', 'unitUnlockSetting'];
const PLACES: Partial<Record<BalancedKind, Place>> = {
  levels: {
    monsters: 'chapterDungeonSetting',
    common: ['barrierConstantSetting', 'battlePtSetting', 'monsterBornTypeSetting', ...OFFER_TABLES],
    heroes: TEAMS.flatMap(({ heroes }) => heroes),
  },
  floors: {
    monsters: 'chapterTowerSetting',
    common: ['constantSetting', 'monsterTowerBornTypeSetting', 'towerExtraSkill', ...OFFER_TABLES],
    heroes: TOWER_TEAM.heroes,
  },
};
const IGNORED_COLUMNS =
  /^(name|des1?|describe|combineDescription|dialogue|icon|unitHead|avatarPath|avatarType|coeForce|\w*Cost)$/;
const COSMETIC_ACTIONS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

/** Columns whose numbers name other rows. In texts, numbers with four digits or more do so; shorter ones count. */
const REFERENCE_COLUMNS = /^(bornMonster|mappingId|soldierType)$/;

/** Gives a value as text, and the numbers of all rows that it names. */
function read(value: unknown): { text: string; named: number[] } {
  const named: number[] = [];
  const text = JSON.stringify(value, function (this: { actionType?: string }, key, part) {
    if (IGNORED_COLUMNS.test(key) || (key === 'actionData' && COSMETIC_ACTIONS.test(this.actionType ?? '')))
      return undefined;
    if (typeof part === 'string') named.push(...(part.match(/\d{4,}/g) ?? []).map(Number));
    else if (REFERENCE_COLUMNS.test(key)) named.push(part);
    return part;
  });
  return { text, named };
}

/** Tells what one of a kind is made of: a level or floor also of what the heroes bring with whom it is weighed. */
export function createFingerprinter({
  tables,
  scripts,
}: BattleContent): (kind: BalancedKind, id: number) => string {
  const rows = (name: TableName): any[] => tables[name];
  const parts = new Map<number, unknown[]>();
  for (const row of REFERENCED_TABLES.flatMap(rows))
    parts.set(row.id, [...(parts.get(row.id) ?? []), row, scripts[row.timelinePath]]);
  const known = new Map([...parts].map(([id, all]) => [id, read(all)]));
  const everywhere = read(GLOBAL_TABLES.map(rows));
  const camps = [...new Set(everywhere.named)].map((id) => known.get(id)?.text ?? '');
  /** Hash of all these, with their skills and whomever these call. */
  const sumOf = (ids: number[], text = ''): string => {
    const found = new Set(ids.filter((id) => known.has(id)));
    for (const id of found) for (const other of known.get(id)!.named) if (known.has(other)) found.add(other);
    return hashOf(everywhere.text, ...camps, text, ...[...found].sort().map((id) => known.get(id)!.text));
  };
  return (kind, id) => {
    const place = PLACES[kind];
    if (!place) return sumOf([id]);
    const { text, named } = read([
      rows(place.monsters).filter(({ chapter }) => chapter === id),
      ...place.common.map(rows),
    ]);
    const cards = rows('rogueOptionSetting').filter(
      ({ cardType, effect }) =>
        cardType === CardKind.skill || place.heroes.some((hero) => effect.endsWith(`:${hero}`)),
    );
    const brought = [
      Unit.house,
      Unit.leader,
      ...TACTIC_IDS,
      ...place.heroes,
      ...cards.map((card) => card.id),
    ];
    return sumOf([...named, ...brought], text);
  };
}
