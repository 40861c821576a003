// What a player brings into a battle: the active team, the house with its skills, the leader with the tactics.

import type { CampInfo } from '../../../src/game/battle/define/enterParam';
import type { RoleInfoRecord, SkillRecord } from '../../../src/game/battle/define/info/roleRecord';
import {
  buildingStrength,
  heroRole,
  houseRole,
  leaderRole,
  skillOf,
} from '../../../src/game/battle/mode/fighters';
import { CastleData } from '../../../src/game/data/castleData';
import { HeroData } from '../../../src/game/data/heroData';
import { numbersOf, rowsOf } from '../../../src/game/data/tables';
import { refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { Cell, Global, MATERIAL_CELLS } from '../ground/cells';
import type { HeroCell, TacticsCell } from '../ground/materials';

const HEROES = MATERIAL_CELLS[6];
const TACTICS = MATERIAL_CELLS[7];
const CAMPS = [1, 2, 3, 4, 5];
const BASE = 6;

interface Building {
  campLevel?: number;
  campType?: number;
  skillInfoMap?: Record<string, number>;
}
interface Team {
  heroIdList: number[];
  skillList?: number[];
}

const building = (player: Player, type: number): Building => player.get(Cell.CASTLE, type, {});
export const buildingLevel = (player: Player, type: number): number => building(player, type).campLevel ?? 1;

function activeTeam(player: Player): Team {
  const index = player.get(Cell.GLOBAL, Global.TEAM, 0);
  return player.get<Team>(Cell.TEAM, index, { heroIdList: [] });
}
export const teamHeroes = (player: Player): number[] =>
  activeTeam(player).heroIdList.filter((id) => player.has(HEROES, id));

function ownHero(player: Player, heroId: number, entity: number): RoleInfoRecord {
  const { heroType, heroQuality } = HeroData.getHeroCfg(heroId)!;
  const { heroStar } = player.get<Partial<HeroCell>>(HEROES, heroId, {});
  const star = Math.min(heroStar ?? 1, HeroData.getHeroMaxStarNum(heroQuality));
  const level = buildingLevel(player, heroType);
  return heroRole({ heroId, level, star, camp: buildingStrength(heroType, level) }, 1, entity);
}

/** What the house has learnt, and what its form grants. */
function houseSkills(player: Player): SkillRecord[] {
  const { campLevel = 1, campType, skillInfoMap = {} } = building(player, BASE);
  const form = campType ?? CastleData.castleBuildingsCfg(BASE)?.defaultAvatar ?? 0;
  const granted = numbersOf(CastleData.getTowerUnlockCfgById(form)?.effectSkill);
  return CastleData.getUnitUnlockCfgList(BASE)
    .filter(
      (row) => row.unlockSkill && (row.unlockLv <= campLevel || granted.includes(Number(row.unlockSkill))),
    )
    .map((row) => skillOf(Number(row.unlockSkill), skillInfoMap[row.id] ?? 1));
}

function tactics(player: Player): SkillRecord[] {
  return (activeTeam(player).skillList ?? []).flatMap((id) => {
    const { level } = player.get<Partial<TacticsCell>>(TACTICS, id, {});
    return level ? [skillOf(id, level)] : [];
  });
}

/** Cards that the camps teach come on top of those that everybody has. */
const learntCards = (player: Player): number[] =>
  rowsOf('unitUnlockSetting')
    .filter(
      ({ rogueCardId, unitType, unlockLv }) =>
        rogueCardId > 0 && CAMPS.includes(unitType) && unlockLv <= buildingLevel(player, unitType),
    )
    .map(({ rogueCardId }) => rogueCardId);

export function ownSide(player: Player, heroIds = teamHeroes(player)): CampInfo {
  if (heroIds.length === 0) refuse('nobody is in the team');
  const size = heroIds.length;
  const baseLevel = buildingLevel(player, BASE);
  return {
    campId: 1,
    teamId: 1,
    nickname: player.nickname,
    userId: player.uid,
    rogueEventList: learntCards(player),
    roleInfoList: [
      ...heroIds.map((id, i) => ownHero(player, id, i + 1)),
      houseRole(buildingStrength(BASE, baseLevel), 1, size + 1, houseSkills(player)),
      leaderRole(buildingStrength(CAMPS[0], baseLevel), 1, size + 2, tactics(player)),
    ],
  };
}
