// Checks that everything that battles refer to exists: units, skills, scripts, cards and drawings.

import { CardEffectType } from '../../src/data/cardData';
import type { CardRow, TableName, Tables, TableWithIds, TacticRow } from '../../src/data/rows';
import { files as skillScripts } from '../battle/files';
import { getDesign } from '../characters/designs';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';
import type { ReportProblem } from './tablesCheck';

const parseNumbers = (text: unknown, separator = '#'): number[] =>
  String(text ?? '')
    .split(separator)
    .filter(Boolean)
    .map(Number);

/** Reports a row that refers to a missing unit, skill, card, hero or tactic. */
type RequireId = (
  table: TableName,
  row: object,
  kind: 'unit' | 'skill' | 'card' | 'hero' | 'tactic',
  id: number,
) => void;

function createIdCheck(tables: Tables, reportProblem: ReportProblem): RequireId {
  const idsOf = (name: TableWithIds): Set<number> => new Set(tables[name].map(({ id }) => id));
  const knownIds = {
    unit: idsOf('unitBasicSetting'),
    skill: idsOf('skillBase'),
    card: idsOf('rogueOptionSetting'),
    hero: idsOf('heroBasicSetting'),
    tactic: idsOf('fightSkillBasicSetting'),
  };
  return (table, row, kind, id) => {
    if (!knownIds[kind].has(id)) reportProblem(table, row, `there is no ${kind} ${id}`);
  };
}

function checkUnits(tables: Tables, reportProblem: ReportProblem, requireId: RequireId): void {
  for (const row of tables.heroBasicSetting) {
    requireId('heroBasicSetting', row, 'unit', row.soldierType);
    for (const entry of row.skillId.split('#')) {
      const [, skillId] = parseNumbers(entry, ':');
      requireId('heroBasicSetting', row, 'skill', skillId);
    }
  }
  for (const row of tables.unitBasicSetting) {
    const skillIds = parseNumbers(row.skillId);
    if (skillIds.length === 0) reportProblem('unitBasicSetting', row, 'it has no skill');
    for (const id of skillIds) requireId('unitBasicSetting', row, 'skill', id);
  }
}

function checkSkills({ skillBase }: Tables, reportProblem: ReportProblem): void {
  for (const row of skillBase) {
    if (!skillScripts[row.timelinePath])
      reportProblem('skillBase', row, `there is no script ${row.timelinePath}`);
    // Descriptions show the first parameter as "{0}".
    const shownParams = [...row.describe.matchAll(/\{(\d)\}/g)].map(([, index]) => Number(index));
    const paramCount = parseNumbers(row.skillParams).length;
    if (shownParams.some((index) => index >= paramCount))
      reportProblem('skillBase', row, `missing parameter for "${row.describe}"`);
  }
}

/** Effects whose first value is a skill ID. */
const SKILL_EFFECTS: number[] = [CardEffectType.skill, CardEffectType.skillLevel, CardEffectType.attack];

function checkCards(tables: Tables, reportProblem: ReportProblem, requireId: RequireId): void {
  const requireParam = (row: CardRow, skillId: number, paramIndex: number): void => {
    requireId('rogueOptionSetting', row, 'skill', skillId);
    const skill = tables.skillBase.find(({ id }) => id === skillId);
    if (skill && paramIndex >= parseNumbers(skill.skillParams).length)
      reportProblem('rogueOptionSetting', row, `skill ${skillId} has no parameter ${paramIndex}`);
  };
  const checkEffect = (row: CardRow, effect: string): void => {
    // The type defines what the values are: see `CardEffectType`.
    const [type, ...values] = parseNumbers(effect, ':');
    if (type === CardEffectType.hero) {
      const [heroId] = values;
      requireId('rogueOptionSetting', row, 'hero', heroId);
    } else if (type === CardEffectType.heroLevel) {
      const [, heroId] = values;
      requireId('rogueOptionSetting', row, 'hero', heroId);
    } else if (SKILL_EFFECTS.includes(type)) {
      const [skillId] = values;
      requireId('rogueOptionSetting', row, 'skill', skillId);
    } else if (type === CardEffectType.skillParam) {
      const [paramIndex, , skillId] = values;
      // Without a skill, the effect changes the current basic attack.
      if (skillId > 0) requireParam(row, skillId, paramIndex);
    }
  };
  for (const row of tables.rogueOptionSetting) {
    for (const [, id] of (row.condition ?? '').matchAll(/has_id[!=]=(\d+)/g))
      requireId('rogueOptionSetting', row, 'card', Number(id));
    for (const effect of String(row.effect).split('#')) checkEffect(row, effect);
  }
}

/** Checks the cards and skills that buildings unlock. */
function checkBuildings({ unitUnlockSetting }: Tables, requireId: RequireId): void {
  for (const row of unitUnlockSetting) {
    if (row.rogueCardId) requireId('unitUnlockSetting', row, 'card', row.rogueCardId);
    if (row.unlockSkill) requireId('unitUnlockSetting', row, 'skill', Number(row.unlockSkill));
  }
}

/** Returns whether the tactics that this one requires depend on each other. */
function hasCyclicCondition(row: TacticRow, tactics: readonly TacticRow[]): boolean {
  let tactic: TacticRow | undefined = row;
  // A chain without a cycle has ended after this many steps.
  for (const _ of tactics) tactic = tactics.find(({ id }) => id === Number(tactic?.condition));
  return tactic !== undefined;
}

function checkTactics(tables: Tables, reportProblem: ReportProblem, requireId: RequireId): void {
  const tactics = tables.fightSkillBasicSetting;
  for (const row of tactics) {
    // `condition` is the required tactic, or -1.
    if (Number(row.condition) > 0) requireId('fightSkillBasicSetting', row, 'tactic', Number(row.condition));
    if (hasCyclicCondition(row, tactics))
      reportProblem(
        'fightSkillBasicSetting',
        row,
        "can't be unlocked, because the required tactics depend on each other",
      );
  }
  for (const row of tables.fashionBasicSetting)
    requireId('fashionBasicSetting', row, 'tactic', Number(row.skill));
}

function checkSkillUse(tables: Tables, reportProblem: ReportProblem): void {
  const usedIds = [
    ...tables.unitBasicSetting.map(({ skillId }) => skillId),
    ...tables.heroBasicSetting.map(({ skillId }) => skillId),
    ...tables.rogueOptionSetting.map(({ effect }) => effect),
    ...tables.unitUnlockSetting.map(({ unlockSkill }) => unlockSkill),
    ...tables.towerExtraSkill.map(({ skillId }) => skillId),
    ...tables.fightSkillBasicSetting.map(({ id }) => id),
  ].flatMap((text) => String(text ?? '').split(/[#:]/));
  for (const row of tables.skillBase)
    if (!usedIds.includes(String(row.id)))
      reportProblem('skillBase', row, `no role has "${row.name}", and no card adds it`);
}

function checkCharacters(reportProblem: ReportProblem): void {
  for (const { id, designId } of [...heroes, ...allMonsters]) {
    try {
      getDesign(designId);
    } catch {
      reportProblem('unitBasicSetting', { id }, `there is no character "${designId}"`);
    }
  }
}

/** Runs all checks of this file. */
export function check(tables: Tables, reportProblem: ReportProblem): void {
  const requireId = createIdCheck(tables, reportProblem);
  checkUnits(tables, reportProblem, requireId);
  checkSkills(tables, reportProblem);
  checkCards(tables, reportProblem, requireId);
  checkBuildings(tables, requireId);
  checkTactics(tables, reportProblem, requireId);
  checkSkillUse(tables, reportProblem);
  checkCharacters(reportProblem);
}
