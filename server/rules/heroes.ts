// Heroes: stars, teams and the handbook.

import type { DeepReadonly } from '../../src/base/ids';
import { sameFormationCareerNum, TeamMaxHeroNum } from '../../src/data/careers';
import { HandbookData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { HeroData } from '../../src/data/heroData';
import { toGoldCost } from '../../src/data/items';
import { findNameError } from '../../src/data/nameValidation';
import { Handbook, Heroes, PlayerValues, type StoredHero, Tactics, Teams } from '../../src/data/storedValues';
import { type RequestHandlers, ResultCode, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { grant, pay } from './common/materials';
import { requireFeature } from './common/modules';
import { heroOf, teamOf } from './common/strength';
import { isSlotOpen } from './common/tactics';

export function requireHero(player: Player, id: number): DeepReadonly<StoredHero> {
  return heroOf(player, id) ?? throwRequestError(`no hero ${id}`);
}

function checkHeroes(player: Player, heroes: readonly number[]): void {
  const ids = heroes.filter((id) => id !== 0);
  if (heroes.length > TeamMaxHeroNum || new Set(ids).size !== ids.length)
    throwRequestError('too many heroes, or duplicates');
  const careers = ids.map((id) => {
    requireHero(player, id);
    return HeroData.getHeroCfg(id)!.heroType;
  });
  if (careers.some((career) => careers.filter((other) => other === career).length > sameFormationCareerNum))
    throwRequestError('too many heroes of one career');
}

function checkTactics(player: Player, tactics: readonly number[]): void {
  const ids = tactics.filter((id) => id !== 0);
  if (new Set(ids).size !== ids.length) throwRequestError('duplicate tactics');
  tactics.forEach((id, slot) => {
    if (id === 0) return;
    const tactic = player.get(Tactics.byId(id));
    if (!tactic?.level || !isSlotOpen(player, slot))
      throwRequestError(`tactics ${id} can't be used in slot ${slot}`);
  });
}

export const heroHandlers = {
  HeroUpStar(context, { heroId }) {
    const { player } = context;
    const hero = requireHero(player, heroId);
    const { heroQuality } = HeroData.getHeroCfg(heroId)!;
    // The table also contains prices of stars that heroes of this quality can't reach.
    const cost = HeroData.getUpgradeStarCfg(heroQuality, hero.heroStar);
    if (!cost || hero.heroStar >= HeroData.getHeroMaxStarNum(heroQuality)) throwRequestError('highest star');
    if (hero.heroPiece < cost.cardCost) throwRequestError('not enough pieces', ResultCode.INSUFFICIENT_ITEMS);
    pay(context, toGoldCost(cost.goldCost));
    player.set(Heroes.byId(heroId), {
      ...hero,
      heroPiece: hero.heroPiece - cost.cardCost,
      heroStar: hero.heroStar + 1,
    });
    addTaskProgress(context, TaskType.raiseStars);
  },

  /** Saves a team: its name, its heroes, and its tactics (`skillIdList`). */
  FormationUpdate({ player }, { formationId, formationName, heroIdList, skillIdList }) {
    const team = teamOf(player, formationId);
    if (formationName !== team.formationName && findNameError(formationName))
      throwRequestError('name not allowed');
    checkHeroes(player, heroIdList);
    checkTactics(player, skillIdList);
    // The client sends no tactics if only the name has changed.
    const skillList = skillIdList.length > 0 ? skillIdList : team.skillList;
    player.set(Teams.byId(formationId), { ...team, formationName, heroIdList, skillList });
  },
  // The protocol only accepts IDs of existing teams.
  ChangeUsingFormationId({ player }, { formationId }) {
    player.set(PlayerValues.selectedTeam, formationId);
  },
} satisfies RequestHandlers;

/** The handbook is the collection of all heroes. New stars of owned heroes earn points for its rewards. */
export const handbookHandlers = requireFeature(FeatureId.Handbook, {
  IllustratedHandbookHeroUpStar({ player }, { heroId }) {
    const { heroStar } = requireHero(player, heroId);
    const { level } = player.get(Handbook.hero(heroId));
    if (level >= heroStar) throwRequestError('no new star');
    player.set(Handbook.hero(heroId), { heroId, level: level + 1 });
    const score = HandbookData.getScore(HeroData.getHeroCfg(heroId)!.heroQuality);
    player.set(Handbook.score, player.get(Handbook.score) + score);
  },
  IllustratedHandbookTakeTotalStarReward(context) {
    const { player } = context;
    const tier = player.get(PlayerValues.handbookRewardCount);
    // In this table, `name` is the required score, and `des` the reward.
    const row = HandbookData.rewardCfgs[tier];
    if (!row || player.get(Handbook.score) < row.name) throwRequestError('score not reached');
    player.set(PlayerValues.handbookRewardCount, tier + 1);
    return { reward: grant(context, row.des) };
  },
});
