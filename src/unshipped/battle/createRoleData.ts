// For offline practice. Creates the start parameters of a battle between the selected team and the enemy's house.

import type { CampId } from '../../base/ids';
import { randInfo } from '../../base/randomUtil';
import type { BattleConfig } from '../../battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../battle/define/camps';
import { CreateMonsterData } from '../../battle/define/info/monsterData';
import type { HeroRecord, RoleBaseInfo, RoleInfoRecord } from '../../battle/define/info/roleRecord';
import { BattleRogueData } from '../../data/cardData';
import { TeamMaxHeroNum, UnitId } from '../../data/careers';
import { HeroData } from '../../data/heroData';
import { ChapterData } from '../../data/levelData';
import { ModeType } from '../../data/modeType';
import { Attr } from '../../data/props';
import type { HeroRow, UnitRow } from '../../data/rows';
import { heroService } from '../../game/services/hero/heroService';
import type { AttrMap } from '../../game/utils/formulaRoleUtils';
import { ImagePathUtils } from '../../game/utils/imagePathUtils';
import { UserInfo } from '../../protocol/records/userInfo';

const HOUSE_UNITS = { [PLAYER_CAMP]: UnitId.house, [ENEMY_CAMP]: UnitId.enemyHouse };
const HOUSE_X = 293;
const HOUSE_Y = { [PLAYER_CAMP]: 883, [ENEMY_CAMP]: 35 };
const NO_MONSTER = -1;
const TIME_LIMIT_MS = 300_000;
const HERO_ATTRS = [Attr.hp, Attr.maxHp, Attr.atk, Attr.def];

/** Moves a role to the player's camp, which attacks upwards. */
function joinPlayerCamp(role: RoleInfoRecord): RoleInfoRecord {
  Object.assign(role.baseInfo, { campId: PLAYER_CAMP, teamId: PLAYER_CAMP, vy: -1 });
  role.defineData.monsterId = NO_MONSTER;
  return role;
}

function copyHeroAttrs(propValues: Record<number, number>, attrs?: AttrMap): void {
  if (attrs) for (const id of HERO_ATTRS) propValues[id] = Number(attrs[id]);
}

/** Creates the parameters of a battle. Role IDs (`entityId`) start with the slots of the team. */
export const CreateRoleData = {
  getChapterGameBattleParam(chapterId: number): BattleConfig {
    const { name, chapterMap } = ChapterData.getChapterInfoById(chapterId);
    return {
      modeType: ModeType.chapter,
      battleId: 1,
      campInfo: {
        [PLAYER_CAMP]: {
          campId: PLAYER_CAMP,
          teamId: PLAYER_CAMP,
          nickname: UserInfo.nickName ?? '',
          userId: UserInfo.userUID,
          roleInfoList: CreateRoleData.getBattleRoleInfoList(),
          rogueEventList: CreateRoleData.getCardPool(),
        },
        [ENEMY_CAMP]: {
          campId: ENEMY_CAMP,
          teamId: ENEMY_CAMP,
          nickname: name,
          userId: -1,
          roleInfoList: CreateRoleData.getMonsterRoleInfoList(),
        },
      },
      // A random seed from 1000 to 3999.
      randInfo: randInfo(Math.floor(3000 * Math.random() + 1000)),
      modeData: { chapterId },
      bgPath: ImagePathUtils.getBattleBg(chapterMap),
      timeLimit: TIME_LIMIT_MS,
    };
  },
  getBattleRoleInfoList(): RoleInfoRecord[] {
    const heroes = heroService().currSelectTeamFormationHeroList;
    const roles: RoleInfoRecord[] = [];
    for (let slot = 0; slot < TeamMaxHeroNum; slot++) {
      const hero = heroes[slot];
      if (hero) roles.push(CreateRoleData.getSceneRoleInfoData(hero.heroID, slot, hero.attrMap));
      else {
        console.log('角色数据不存在');
        console.log('当前已上阵角色列表：');
        console.log(heroes);
      }
    }
    return [
      ...roles,
      CreateRoleData.getHouseRoleInfoData(HOUSE_UNITS[PLAYER_CAMP], heroes.length, PLAYER_CAMP),
    ];
  },
  getMonsterRoleInfoList(): RoleInfoRecord[] {
    const entityId = heroService().currSelectTeamFormationHeroList.length + 1;
    return [CreateRoleData.getHouseRoleInfoData(HOUSE_UNITS[ENEMY_CAMP], entityId, ENEMY_CAMP)];
  },
  getCardPool: (): number[] => BattleRogueData.rogueOptionCfgs.map(({ id }) => id),

  getHouseRoleInfoData(unit: number, entityId: number, camp: CampId): RoleInfoRecord {
    const house = CreateMonsterData.createData(unit, entityId, HOUSE_X, HOUSE_Y[camp]);
    house.defineData.avatarType = 'spn';
    return camp === PLAYER_CAMP ? joinPlayerCamp(house) : house;
  },
  getSceneRoleInfoData(heroId: number, entityId: number, attrs?: AttrMap): RoleInfoRecord {
    const row = HeroData.getHeroCfg(heroId)!;
    const role = joinPlayerCamp(CreateMonsterData.createData(row.soldierType, entityId));
    copyHeroAttrs(role.propInfo.propValues, attrs);
    role.heroInfo = CreateRoleData.getHeroInfo(row, entityId);
    return role;
  },
  getHeroInfo: (row: HeroRow, entityId: number): HeroRecord => ({
    id: entityId,
    defineId: row.id,
    quality: row.heroQuality,
    level: 1,
    star: 1,
    dispatchTime: row.dispatchTime,
    dispatchNum: row.dispatchNum,
  }),
  getSceneRoleInfo: (row: UnitRow, index = 0): RoleBaseInfo => ({
    ...CreateMonsterData.createRoleBaseInfo(row, index + 1, /* x */ 0, /* y */ 0, PLAYER_CAMP),
    vy: -1,
  }),
  getRolePropInfo(row: UnitRow, attrs?: AttrMap): RoleInfoRecord['propInfo'] {
    const allValues = CreateMonsterData.createRolePropInfo(row).propValues;
    // The search and attack ranges are left out, because the unit defines them.
    const { [Attr.findRange]: _findRange, [Attr.atkRange]: _atkRange, ...propValues } = allValues;
    copyHeroAttrs(propValues, attrs);
    return { propValues };
  },
};
