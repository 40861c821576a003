// Which tactics the team takes along.

import { tactics } from '../../comp/tacticsCells';
import { serviceOf } from '../../framework/serviceMgr';
import { plainTip } from '../../utils/tips';

const NOBODY = 0;

/** Places keep their order: one that is free holds a 0. */
function filled(ids: number[]): number[] {
  return Array.from(ids, (id) => id ?? NOBODY);
}
/** Into the first free place; null without one. */
export function withTactic(id: number): number[] | null {
  const free = tactics().battleTacticsList.findIndex((slot) => slot.unlock && !slot.tacticsInfo);
  if (free < 0) return null;
  const ids = [...tactics().battleTacticsIds];
  ids[free] = id;
  return filled(ids);
}
export const withoutTactic = (id: number): number[] =>
  tactics().battleTacticsIds.map((one) => (one === id ? NOBODY : one));
export const replaced = (old: number, id: number): number[] =>
  tactics().battleTacticsIds.map((one) => (one === old ? id : one));

export function deploy(ids: number[], done: (result: number) => void): void {
  serviceOf('HeroService').upHeroTactics(ids, done);
}
export function levelUp(id: number): void {
  const info = tactics().tacticsInfoMap[id];
  if (info?.canLevelUp) tactics().SkillLevelUp(id, () => plainTip('升级成功'));
  else plainTip('技能熟练度不足');
}
