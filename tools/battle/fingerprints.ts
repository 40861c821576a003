// Hashes the data that affects an item in battle, without texts and visuals, to detect outdated ratings.

import type { BalancedKind } from '../../content/world/balance';
import { UnitId } from '../../src/data/careers';
import { CardKind } from '../../src/data/levelData';
import type { TableName } from '../../src/data/rows';
import { hashOf } from '../content/paths';
import { TEAMS, TOWER_TEAM } from './campSearch';
import type { BattleContent } from './content';
import { TACTIC_IDS } from './simulatedPlayer';

/** Tables whose rows only affect items that refer to them. */
const REFERENCED_TABLES: TableName[] = [
  'unitBasicSetting',
  'heroBasicSetting',
  'skillBase',
  'rogueOptionSetting',
];
/** Tables that affect all battles. */
const GLOBAL_TABLES: TableName[] = [
  'attributeSetting',
  'heroAttributeStarSetting',
  'skillBuff',
  'unitAttributeStrengthenSetting',
  'unitRepressionSetting',
];
/** Data that affects the battles of all levels, or of all floors. */
interface BattleDependencies {
  /** Table of the monsters. Its column `chapter` is the level or floor. */
  monsterTable: 'chapterDungeonSetting' | 'chapterTowerSetting';
  /** Further tables that affect these battles. */
  sharedTables: TableName[];
  /** Heroes with which these levels or floors are rated. */
  heroIds: number[];
}
/** Tables that affect the offered cards. */
const OFFER_TABLES: TableName[] = ['rogueSpecialRuleSetting', 'unitUnlockSetting'];
const BATTLE_DEPENDENCIES: Partial<Record<BalancedKind, BattleDependencies>> = {
  levels: {
    monsterTable: 'chapterDungeonSetting',
    sharedTables: ['barrierConstantSetting', 'battlePtSetting', 'monsterBornTypeSetting', ...OFFER_TABLES],
    heroIds: TEAMS.flatMap(({ heroes }) => heroes),
  },
  floors: {
    monsterTable: 'chapterTowerSetting',
    sharedTables: ['constantSetting', 'monsterTowerBornTypeSetting', 'towerExtraSkill', ...OFFER_TABLES],
    heroIds: TOWER_TEAM.heroes,
  },
};
/** Columns with texts, visuals and costs. */
const IGNORED_COLUMNS =
  /^(name|des1?|describe|combineDescription|dialogue|icon|unitHead|avatarPath|avatarType|coeForce|\w*Cost)$/;
/** Script actions that only affect what players see and hear. */
const COSMETIC_ACTIONS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

/** Numeric columns that contain row IDs. In strings, all numbers with four or more digits are treated as IDs. */
const REFERENCE_COLUMNS = /^(bornMonster|mappingId|soldierType)$/;

/** Returns a value as JSON, and the IDs of all rows that it refers to. */
function serialize(value: unknown): { text: string; references: number[] } {
  const references: number[] = [];
  const text = JSON.stringify(value, function (this: { actionType?: string }, key, property) {
    if (IGNORED_COLUMNS.test(key) || (key === 'actionData' && COSMETIC_ACTIONS.test(this.actionType ?? '')))
      return undefined;
    if (typeof property === 'string') references.push(...(property.match(/\d{4,}/g) ?? []).map(Number));
    else if (REFERENCE_COLUMNS.test(key)) references.push(property);
    return property;
  });
  return { text, references };
}

/** Returns a function that hashes the data of an item. For levels and floors, this includes the heroes of their rating. */
export function createFingerprinter({
  tables,
  scripts,
}: BattleContent): (kind: BalancedKind, id: number) => string {
  const rows = (name: TableName) => tables[name] as readonly { id: number; timelinePath?: string }[];
  /** Rows of all referenced tables with their scripts, by ID. */
  const rowsById = new Map<number, unknown[]>();
  for (const row of REFERENCED_TABLES.flatMap(rows))
    rowsById.set(row.id, [...(rowsById.get(row.id) ?? []), row, scripts[row.timelinePath ?? '']]);
  const serializedRows = new Map(
    [...rowsById].map(([id, rowsAndScripts]) => [id, serialize(rowsAndScripts)]),
  );
  const globalData = serialize(GLOBAL_TABLES.map(rows));
  const globalRows = [...new Set(globalData.references)].map((id) => serializedRows.get(id)?.text ?? '');
  /** Returns the hash of these rows and of all rows that are reachable from them. */
  const hashOfRows = (ids: number[], text = ''): string => {
    const reachable = new Set(ids.filter((id) => serializedRows.has(id)));
    // The loop also visits the IDs that it adds.
    for (const id of reachable)
      for (const other of serializedRows.get(id)!.references)
        if (serializedRows.has(other)) reachable.add(other);
    return hashOf(
      globalData.text,
      ...globalRows,
      text,
      ...[...reachable].sort().map((id) => serializedRows.get(id)!.text),
    );
  };
  return (kind, id) => {
    const fightData = BATTLE_DEPENDENCIES[kind];
    if (!fightData) return hashOfRows([id]);
    const { text, references } = serialize([
      tables[fightData.monsterTable].filter(({ chapter }) => chapter === id),
      ...fightData.sharedTables.map(rows),
    ]);
    const cards = tables.rogueOptionSetting.filter(
      ({ cardType, effect }) =>
        cardType === CardKind.skill || fightData.heroIds.some((hero) => effect?.endsWith(`:${hero}`)),
    );
    const participants = [
      UnitId.house,
      UnitId.leader,
      ...TACTIC_IDS,
      ...fightData.heroIds,
      ...cards.map((card) => card.id),
    ];
    return hashOfRows([...references, ...participants], text);
  };
}
