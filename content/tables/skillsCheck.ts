// What fights refer to must be there: from heroes to units, skills, scripts and figures.

import { CardEffectType } from '../../src/data/levelData';
import { files } from '../battle/files';
import { design } from '../figures/roster';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';
import type { Fail, Rows } from './tablesCheck';

const numbers = (text: unknown, separator = '#'): number[] =>
  String(text ?? '')
    .split(separator)
    .filter(Boolean)
    .map(Number);

const OF_SKILLS: number[] = [CardEffectType.skill, CardEffectType.skillLevel, CardEffectType.attack];

export function check(tables: Rows, fail: Fail): void {
  const idsOf = (name: string): Set<number> => new Set(tables[name].map(({ id }) => id));
  const known = {
    unit: idsOf('unitBasicSetting'),
    skill: idsOf('skillBase'),
    card: idsOf('rogueOptionSetting'),
    hero: idsOf('heroBasicSetting'),
    tactic: idsOf('fightSkillBasicSetting'),
  };
  const need = (table: string, row: any, what: keyof typeof known, id: number): void => {
    if (!known[what].has(id)) fail(table, row, `there is no ${what} ${id}`);
  };

  for (const row of tables.heroBasicSetting) {
    need('heroBasicSetting', row, 'unit', row.soldierType);
    for (const entry of row.skillId.split('#'))
      need('heroBasicSetting', row, 'skill', numbers(entry, ':')[1]);
  }
  for (const row of tables.unitBasicSetting) {
    const own = numbers(row.skillId);
    if (own.length === 0) fail('unitBasicSetting', row, 'it has no skill');
    for (const id of own) need('unitBasicSetting', row, 'skill', id);
  }
  for (const row of tables.skillBase) {
    if (!files[row.timelinePath]) fail('skillBase', row, `there is no script ${row.timelinePath}`);
    const params = numbers(row.skillParams);
    if ([...row.describe.matchAll(/\{(\d)\}/g)].some(([, i]) => params[i] === undefined))
      fail('skillBase', row, `no parameter for "${row.describe}"`);
  }

  for (const row of tables.rogueOptionSetting) {
    for (const [, id] of row.condition.matchAll(/has_id[!=]=(\d+)/g))
      need('rogueOptionSetting', row, 'card', Number(id));
    for (const effect of String(row.effect).split('#')) {
      const [type, first, second, third] = numbers(effect, ':');
      if (type === CardEffectType.hero) need('rogueOptionSetting', row, 'hero', first);
      if (type === CardEffectType.heroLevel) need('rogueOptionSetting', row, 'hero', second);
      if (OF_SKILLS.includes(type)) need('rogueOptionSetting', row, 'skill', first);
      // Without a skill it changes the ordinary attack, whichever that is by then.
      if (type === CardEffectType.skillParam && third > 0) {
        need('rogueOptionSetting', row, 'skill', third);
        const changed = tables.skillBase.find(({ id }) => id === third);
        if (changed && first >= numbers(changed.skillParams).length)
          fail('rogueOptionSetting', row, `skill ${third} has no parameter ${first}`);
      }
    }
  }
  for (const row of tables.unitUnlockSetting) {
    if (row.rogueCardId) need('unitUnlockSetting', row, 'card', row.rogueCardId);
    if (row.unlockSkill) need('unitUnlockSetting', row, 'skill', Number(row.unlockSkill));
  }
  for (const row of tables.fightSkillBasicSetting)
    if (row.condition > 0) need('fightSkillBasicSetting', row, 'tactic', Number(row.condition));
  for (const row of tables.fightSkillBasicSetting) {
    let first = row;
    // So many steps back lead past the first one, unless they go round.
    for (const _ of tables.fightSkillBasicSetting)
      first = tables.fightSkillBasicSetting.find(({ id }) => id === Number(first?.condition));
    if (first)
      fail('fightSkillBasicSetting', row, 'nobody can learn it: tactics before it wait for each other');
  }
  for (const row of tables.fashionBasicSetting) need('fashionBasicSetting', row, 'tactic', Number(row.skill));
  const had = [
    ...tables.unitBasicSetting.map(({ skillId }) => skillId),
    ...tables.heroBasicSetting.map(({ skillId }) => skillId),
    ...tables.rogueOptionSetting.map(({ effect }) => effect),
    ...tables.unitUnlockSetting.map(({ unlockSkill }) => unlockSkill),
    ...tables.towerExtraSkill.map(({ skillId }) => skillId),
    ...tables.fightSkillBasicSetting.map(({ id }) => id),
  ].flatMap((text) => String(text ?? '').split(/[#:]/));
  for (const row of tables.skillBase)
    if (!had.includes(String(row.id)))
      fail('skillBase', row, `nobody has "${row.name}", and no card brings it`);
  for (const { id, figure } of [...heroes, ...allMonsters]) {
    try {
      design(figure);
    } catch {
      fail('unitBasicSetting', { id }, `there is no figure "${figure}"`);
    }
  }
}
