// How strong heroes are: the camp of their career, their own share of it, and all that raises the share.

import { HOUSE } from '../../../src/data/careers';
import { CastleData } from '../../../src/data/castleData';
import {
  Camps,
  Equips,
  Fashions,
  Gems,
  Global,
  Guests,
  Heroes,
  Medal,
  ResearchLevels,
  Slots,
  Teams,
} from '../../../src/data/cells';
import { EquipData, GemData, WORN } from '../../../src/data/equipData';
import { BartenderData, FashionData, HandbookData, MedalData } from '../../../src/data/featureData';
import { HeroData } from '../../../src/data/heroData';
import { Attr } from '../../../src/data/props';
import { firstStep, resonantQualities } from '../../../src/data/qualities';
import { EffectKind, ResearchBranch } from '../../../src/data/research';
import { AttrData, RoleData } from '../../../src/data/roleData';
import { byId, numbersOf, partsOf, rowsOf } from '../../../src/data/tables';
import { InfoKey } from '../../../src/protocol/records/userInfoData';
import type { Player } from '../../player/player';

const TEAM = 0;

type Attrs = Record<number, number>;

const equipRow = byId('equipItems');

/** Adds "id:value#id:value". */
function addText(sum: Attrs, text: string | undefined, times = 1): void {
  for (const pair of partsOf(text)) {
    const [id, value] = pair.split(':').map(Number);
    sum[id] = (sum[id] ?? 0) + value * times;
  }
}

export const castleOf = (player: Player, building: number) => player.get(Camps.at(building));
export const campLevel = (player: Player, building: number): number =>
  castleOf(player, building).campLevel ?? 1;

export const teamOf = (player: Player, index = player.get(Global.team)) => player.get(Teams.at(index));
export const heroOf = (player: Player, id: number) => player.get(Heroes.at(id));

/** Attributes of all medals that were reached. */
function medalAttrs(player: Player): Attrs {
  const sum: Attrs = {};
  const level = player.get(Medal.level);
  for (const row of MedalData.medalBasicCfgs) if (row.id <= level) addText(sum, row.heroProps1);
  return sum;
}

/** What battle research adds to a career, or to the house. */
export function researchAttrs(player: Player, building: number): Attrs {
  const sum: Attrs = {};
  const target = String(building === HOUSE ? EffectKind.units : EffectKind.heroes);
  for (const row of rowsOf('forgeSetting')) {
    const level = player.get(ResearchLevels.at(row.id));
    if (level === 0 || row.talentType !== ResearchBranch.battle || row.targetType !== target) continue;
    if (numbersOf(row.targetId, ',').includes(building)) addText(sum, partsOf(row.addFightValue)[level - 1]);
  }
  return sum;
}

/** Rules of battles that research has changed, by their row. */
export function researchRulesOf(player: Player): number[] {
  return rowsOf('forgeSetting').flatMap(({ id, battleValue }) => {
    const level = player.get(ResearchLevels.at(id));
    return numbersOf(battleValue)[level - 1] ?? [];
  });
}

/** Attack and hit points of a building's own unit. */
export function campStrength(player: Player, building: number): { hp: number; atk: number } {
  const row = CastleData.castleBuildingsCfg(building);
  const unit = RoleData.getRoleCfg(row?.mappingId ?? 0);
  const grown = CastleData.getCastleBuildingCfg(row?.unitType ?? building, campLevel(player, building));
  const medals = building === HOUSE ? {} : medalAttrs(player);
  return {
    hp: (unit?.hp ?? 0) + (grown?.hp ?? 0) + (medals[Attr.hp] ?? 0),
    atk: (unit?.atk ?? 0) + (grown?.atk ?? 0) + (medals[Attr.atk] ?? 0),
  };
}

/** Shares, in ten-thousandths, that all heroes of a career get from what the player wears and has collected. */
export function careerShares(player: Player, career: number): Attrs {
  const sum: Attrs = {};
  for (const [, piece] of player.all(Equips)) {
    const item = equipRow(piece.mId);
    const row = item && EquipData.getEquipCfg(item.type, item.quality);
    if (piece.wearState !== WORN || !row || !numbersOf(row.effectUnit).includes(career)) continue;
    addText(sum, row.base, player.get(Slots.at(item.type)).equipmentLevel);
  }
  const tiers = player.get(Global.handbookTier);
  for (const row of HandbookData.rewardCfgs.slice(0, tiers)) addText(sum, row.propsAdd);
  for (const id of player.ids(Fashions))
    addText(sum, FashionData.getFashionBasicSetting(id)?.collectedAttribute);
  for (const id of player.ids(Guests))
    if (id > 0)
      addText(sum, BartenderData.getChessAttentantLvUpCfg(id, player.get(Guests.at(id))!.level)?.getProps);
  return sum;
}

/** The same from inlaid gems; it counts in battles only. */
export function gemShares(player: Player, career: number): Attrs {
  const sum: Attrs = {};
  for (const [, gem] of player.all(Gems)) {
    const entry = GemData.getGemEffectCfg(gem.entryId);
    if (!gem.wearFlag || !entry || !numbersOf(entry.entryEffectType).includes(career)) continue;
    const quality = GemData.getBasicCfgs(gem.mId)?.quality ?? 1;
    const percent = Number(partsOf(entry.descValue)[quality - 1]);
    sum[entry.prop] = (sum[entry.prop] ?? 0) + Math.round(percent * 100);
  }
  return sum;
}

/** From these qualities on heroes resonate: legendary and mythic ones. */
const RESONANT = resonantQualities.map(firstStep);
const MOST_RESONANT = 5;

/** What the strongest heroes of all three teams are worth to everybody who fights. */
export function resonance(player: Player): Attrs {
  const deployed = new Set(player.ids(Teams).flatMap((index) => teamOf(player, index).heroIdList));
  const qualities = [...deployed].flatMap((id) =>
    heroOf(player, id) ? HeroData.getHeroCfg(id)!.heroQuality : [],
  );
  const sum: Attrs = {};
  for (const from of RESONANT) {
    const count = qualities.filter((quality) => quality >= from).length;
    const row = HeroData.getYadeCfgByCountAndQuality(Math.min(count, MOST_RESONANT), from);
    if (!row) continue;
    const { atk, hp, addSkillDamage, reduceSkillDamage } = row;
    addText(
      sum,
      `${Attr.atkPercent}:${atk}#${Attr.hpPercent}:${hp}#${Attr.damageUp}:${addSkillDamage}#${Attr.damageDown}:${reduceSkillDamage}`,
      100,
    );
  }
  return sum;
}

/** What the stars of the active team add for all of it. */
function teamShares(player: Player): Attrs {
  const sum: Attrs = {};
  for (const id of teamOf(player).heroIdList) {
    const star = heroOf(player, id)?.heroStar ?? 0;
    for (const entry of partsOf(HeroData.getHeroCfg(id)?.lineupAttribute)) {
      const [from, attr, value, target = TEAM] = entry.split(':').map(Number);
      if (star >= from && target === TEAM) sum[attr] = (sum[attr] ?? 0) + value;
    }
  }
  return sum;
}

interface HeroStrength {
  hp: number;
  atk: number;
  power: number;
}

/** As the heroes' screens show them. What heroes share is reckoned once: after a change this is asked anew. */
export function strengthsOf(player: Player): (id: number) => HeroStrength {
  const { heroIdList } = teamOf(player);
  const team = teamShares(player);
  const careers = new Map<number, { shares: Attrs; camp: { hp: number; atk: number }; research: Attrs }>();
  const careerOf = (career: number) => {
    const known = careers.get(career) ?? {
      shares: careerShares(player, career),
      camp: campStrength(player, career),
      research: researchAttrs(player, career),
    };
    careers.set(career, known);
    return known;
  };
  return (id) => {
    const row = HeroData.getHeroCfg(id);
    const hero = heroOf(player, id);
    if (!row || !hero) return { hp: 0, atk: 0, power: 0 };
    const own = HeroData.getHeroAttributeStarCfg(row.heroType, hero.heroStar, row.heroQuality);
    const { shares, camp, research } = careerOf(row.heroType);
    const raise = (base: number, own: number, share: number): number => {
      const fromTeam = heroIdList.includes(id) ? (team[share] ?? 0) : 0;
      const value = Math.floor((((shares[share] ?? 0) + fromTeam + own) / 10000) * base);
      return value + Math.floor((value * (research[share] ?? 0)) / 10000);
    };
    const hp = raise(camp.hp, own?.hpMultiplier ?? 0, Attr.hpPercent);
    const atk = raise(camp.atk, own?.attributeMultiplier ?? 0, Attr.atkPercent);
    const weight = (attr: number): number => AttrData.getAttrCfgById(attr)?.parmForce ?? 0;
    const total = Math.ceil(hp * weight(Attr.hp) + atk * weight(Attr.atk));
    return { hp, atk, power: Math.floor(total * (RoleData.getRoleCfg(row.soldierType)?.coeForce ?? 1)) };
  };
}
export const heroStrength = (player: Player, id: number): HeroStrength => strengthsOf(player)(id);

/** After anything that makes heroes stronger: what others see, and what stands beside the teams. */
export function updatePower(player: Player): void {
  const strengthOf = strengthsOf(player);
  for (const index of player.ids(Teams)) {
    const team = teamOf(player, index);
    const battleForce = team.heroIdList.reduce((sum, id) => sum + strengthOf(id).power, 0);
    if (battleForce !== team.battleForce) player.set(Teams.at(index), { ...team, battleForce });
  }
  const power = teamOf(player).battleForce;
  if (power === (player.profile.power ?? 0)) return;
  player.profile.power = power;
  player.tell(InfoKey.POWER, String(power));
}
