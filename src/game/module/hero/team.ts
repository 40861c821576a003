// Who may stand where in a team.

import { sameFormationCareerNum, TeamMaxHeroNum } from '../../../data/careers';
import { heroService } from '../../services/hero/heroService';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';

export type Hero = UserHeroMaterial;

/** The heroes of the shown team by their places. */
export function teamSlots(): (Hero | null)[] {
  const { heroIdList } = heroService().currSelectTeamFormationInfo;
  return Array.from({ length: TeamMaxHeroNum }, (_, place) =>
    heroService().getHeroInfoById(heroIdList[place]),
  );
}

/** Why the hero may not take this place, or null. */
export function placementError(hero: Hero, place: number, team: readonly (Hero | null)[]): string | null {
  const there = team[place];
  const alike = team.filter((one) => one?.career === hero.career).length;
  if (alike >= sameFormationCareerNum && there?.career !== hero.career) return '同职业上阵不超过两个';
  if (team.some((one) => one?.heroID === hero.heroID) && there?.heroID !== hero.heroID)
    return '已上阵同名英雄';
  return null;
}

/** How many heroes of a career there are, for the list of careers. */
export interface CareerCount {
  career: number;
  count: number;
}
export const careerCounts = (team: readonly (Hero | null)[]): CareerCount[] =>
  heroService()
    .getUpHeroCareerList(team.filter((hero) => hero !== null))
    .slice(1)
    .map((count, i) => ({ career: i + 1, count }));
