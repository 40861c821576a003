// Checks that everything that battles refer to exists: units, skills, scripts, cards and drawings.

import { CardEffectType } from '../../src/data/levelData';
import type { TableName, Tables, TableWithIds, TacticRow } from '../../src/data/rows';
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

/** Effects whose first value is a skill ID. */
const SKILL_EFFECTS: number[] = [CardEffectType.skill, CardEffectType.skillLevel, CardEffectType.attack];

/** Reports references to missing rows. */
export function check(tables: Tables, reportProblem: ReportProblem): void {
  const idsOf = (name: TableWithIds): Set<number> => new Set(tables[name].map(({ id }) => id));
  const knownIds = {
    unit: idsOf('unitBasicSetting'),
    skill: idsOf('skillBase'),
    card: idsOf('rogueOptionSetting'),
    hero: idsOf('heroBasicSetting'),
    tactic: idsOf('fightSkillBasicSetting'),
  };
  const requireId = (table: TableName, row: object, kind: keyof typeof knownIds, id: number): void => {
    if (!knownIds[kind].has(id)) reportProblem(table, row, `there is no ${kind} ${id}`);
  };

  for (const row of tables.heroBasicSetting) {
    requireId('heroBasicSetting', row, 'unit', row.soldierType);
    for (const entry of row.skillId.split('#'))
      requireId('heroBasicSetting', row, 'skill', parseNumbers(entry, ':')[1]);
  }
  for (const row of tables.unitBasicSetting) {
    const skillIds = parseNumbers(row.skillId);
    if (skillIds.length === 0) reportProblem('unitBasicSetting', row, 'it has no skill');
    for (const id of skillIds) requireId('unitBasicSetting', row, 'skill', id);
  }
  for (const row of tables.skillBase) {
    if (!skillScripts[row.timelinePath])
      reportProblem('skillBase', row, `there is no script ${row.timelinePath}`);
    const params = parseNumbers(row.skillParams);
    if ([...row.describe.matchAll(/\{(\d)\}/g)].some(([, i]) => params[Number(i)] === undefined))
      reportProblem('skillBase', row, `missing parameter for "${row.describe}"`);
  }

  for (const row of tables.rogueOptionSetting) {
    for (const [, id] of (row.condition ?? '').matchAll(/has_id[!=]=(\d+)/g))
      requireId('rogueOptionSetting', row, 'card', Number(id));
    for (const effect of String(row.effect).split('#')) {
      // The type defines what the values are: see `CardEffectType`.
      const [type, first, second, third] = parseNumbers(effect, ':');
      if (type === CardEffectType.hero) requireId('rogueOptionSetting', row, 'hero', first);
      if (type === CardEffectType.heroLevel) requireId('rogueOptionSetting', row, 'hero', second);
      if (SKILL_EFFECTS.includes(type)) requireId('rogueOptionSetting', row, 'skill', first);
      // Without a skill, the effect changes the current basic attack.
      if (type === CardEffectType.skillParam && third > 0) {
        requireId('rogueOptionSetting', row, 'skill', third);
        const skill = tables.skillBase.find(({ id }) => id === third);
        if (skill && first >= parseNumbers(skill.skillParams).length)
          reportProblem('rogueOptionSetting', row, `skill ${third} has no parameter ${first}`);
      }
    }
  }
  for (const row of tables.unitUnlockSetting) {
    if (row.rogueCardId) requireId('unitUnlockSetting', row, 'card', row.rogueCardId);
    if (row.unlockSkill) requireId('unitUnlockSetting', row, 'skill', Number(row.unlockSkill));
  }
  for (const row of tables.fightSkillBasicSetting)
    if (Number(row.condition) > 0) requireId('fightSkillBasicSetting', row, 'tactic', Number(row.condition));
  for (const row of tables.fightSkillBasicSetting) {
    let tactic: TacticRow | undefined = row;
    // After this many steps, the chain has ended, unless it is a cycle.
    for (const _ of tables.fightSkillBasicSetting)
      tactic = tables.fightSkillBasicSetting.find(({ id }) => id === Number(tactic?.condition));
    if (tactic)
      reportProblem(
        'fightSkillBasicSetting',
        row,
        "can't be unlocked, because the required tactics depend on each other",
      );
  }
  for (const row of tables.fashionBasicSetting)
    requireId('fashionBasicSetting', row, 'tactic', Number(row.skill));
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
  for (const { id, designId } of [...heroes, ...allMonsters]) {
    try {
      getDesign(designId);
    } catch {
      reportProblem('unitBasicSetting', { id }, `there is no character "${designId}"`);
    }
  }
}
