// Rules for the slots of a team.

import { sameFormationCareerNum, TeamMaxHeroNum } from '../../../data/careers';
import { heroService } from '../../services/hero/heroService';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';

export type Hero = UserHeroMaterial;

/** Returns the heroes of the selected team by slot, null for empty slots. */
export function getTeamSlots(): (Hero | null)[] {
  const { heroIdList } = heroService().currSelectTeamFormationInfo;
  return Array.from({ length: TeamMaxHeroNum }, (_, slot) => heroService().getHeroInfoById(heroIdList[slot]));
}

/** Returns why the hero can't take this slot, null if it can. */
export function findPlacementError(hero: Hero, slot: number, team: readonly (Hero | null)[]): string | null {
  const currentHero = team[slot];
  const sameCareerCount = team.filter((member) => member?.career === hero.career).length;
  if (sameCareerCount >= sameFormationCareerNum && currentHero?.career !== hero.career)
    return '同职业上阵不超过两个';
  if (team.some((member) => member?.heroID === hero.heroID) && currentHero?.heroID !== hero.heroID)
    return '已上阵同名英雄';
  return null;
}

/** Number of heroes of a career in a team. */
export interface CareerCount {
  career: number;
  count: number;
}
export const getCareerCounts = (team: readonly (Hero | null)[]): CareerCount[] =>
  heroService()
    .getUpHeroCareerList(team.filter((hero) => hero !== null))
    .slice(1) // Careers start at 1.
    .map((count, i) => ({ career: i + 1, count }));
