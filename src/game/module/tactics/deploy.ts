// Functions that change the team's tactics, and upgrade a tactic.

import { heroTacticsService } from '../../comp/tacticsCells';
import { serviceOf } from '../../registry/serviceMgr';
import { showPlainToast } from '../../utils/toasts';

/** Returns the team's tactics with this one added, or null if no slot is free. */
export function buildTacticIdsWith(id: number): number[] | null {
  const { battleTacticsIds: ids, emptySlot } = heroTacticsService();
  if (ids.includes(id)) return ids;
  return emptySlot > 0 ? [...ids, id] : null;
}
/** Returns the team's tactics without this one. */
export const buildTacticIdsWithout = (id: number): number[] =>
  heroTacticsService().battleTacticsIds.filter((tacticId) => tacticId !== id);
/** Returns the team's tactics with one of them replaced. */
export function buildTacticIdsReplacing({ oldId, newId }: { oldId: number; newId: number }): number[] {
  const ids = heroTacticsService().battleTacticsIds;
  return ids.includes(newId) ? ids : ids.map((id) => (id === oldId ? newId : id));
}

export function deployTactics(ids: number[], done: (result: number) => void): void {
  serviceOf('HeroService').upHeroTactics(ids, done);
}
export function levelUp(id: number): void {
  const tactic = heroTacticsService().tacticsInfoMap[id];
  if (tactic?.canLevelUp) heroTacticsService().SkillLevelUp(id, () => showPlainToast('升级成功'));
  else showPlainToast('技能熟练度不足');
}
