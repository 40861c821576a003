// What fights refer to must be there: from heroes to units, skills, scripts and figures.

import { files } from '../battle/files';
import { design } from '../figures/roster';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';

type Rows = Record<string, any[]>;
const numbers = (text: unknown, separator = '#'): number[] =>
  String(text ?? '')
    .split(separator)
    .filter(Boolean)
    .map(Number);

export function check(tables: Rows, fail: (message: string) => void): void {
  const idsOf = (name: string, key = 'id'): Set<number> =>
    new Set((tables[name] ?? []).map((row) => Number(row[key])));
  const units = idsOf('unitBasicSetting');
  const skills = idsOf('skillBase');
  const cards = idsOf('rogueOptionSetting');
  const heroIds = idsOf('heroBasicSetting');
  const need = (known: Set<number>, id: number, what: string): void => {
    if (!known.has(id)) fail(`${what} ${id} is not there`);
  };

  for (const name of ['unitBasicSetting', 'skillBase', 'rogueOptionSetting', 'heroBasicSetting'])
    if (idsOf(name).size !== tables[name]?.length) fail(`${name}: an id stands twice`);
  for (const [i, { id }] of tables.attributeSetting.entries())
    if (id !== i + 1) fail(`attributeSetting: the row of id ${id} stands in place ${i + 1}`);

  for (const hero of tables.heroBasicSetting) {
    need(units, hero.soldierType, `hero ${hero.id}: unit`);
    for (const entry of String(hero.skillId).split('#'))
      need(skills, numbers(entry, ':')[1], `hero ${hero.id}: skill`);
  }
  for (const unit of tables.unitBasicSetting) {
    const own = numbers(unit.skillId);
    if (own.length === 0) fail(`unit ${unit.id} has no skill`);
    for (const id of own) need(skills, id, `unit ${unit.id}: skill`);
  }
  for (const skill of tables.skillBase)
    if (!files[skill.timelinePath]) fail(`skill ${skill.id}: no script ${skill.timelinePath}`);
  for (const id of [1101, 1201]) need(units, id, 'the house');

  for (const card of tables.rogueOptionSetting) {
    for (const effect of String(card.effect).split('#')) {
      const [type, first, second] = numbers(effect, ':');
      if (type === 0) need(heroIds, first, `card ${card.id}: hero`);
      if (type === 1) need(heroIds, second, `card ${card.id}: hero`);
      if (type === 2 || type === 3 || type === 7) need(skills, first, `card ${card.id}: skill`);
    }
  }
  for (const row of tables.unitUnlockSetting) {
    if (row.rogueCardId) need(cards, row.rogueCardId, `unlocked row ${row.id}: card`);
    if (row.unlockSkill) need(skills, Number(row.unlockSkill), `unlocked row ${row.id}: skill`);
  }
  for (const { figure, name } of [...heroes, ...allMonsters]) {
    try {
      design(figure);
    } catch {
      fail(`${name}: no figure ${figure}`);
    }
  }
}
