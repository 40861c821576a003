import type { CampId } from '../../base/ids';
import { RoleData } from '../../data/roleData';
import { BattleBuffData } from '../../data/skillData';
import type { UserCtlData } from '../core/record/recordModelBase';
import { AmountType, BuffEnd, BuffTrigger, Element } from '../define/actions';
import type { BattleConfig, CampInfo } from '../define/battleConfig';
import { PLAYER_CAMP } from '../define/camps';
import { effects } from '../define/effects';
import type { XY } from '../define/geometry/mathUtil';
import type { RoleInfoRecord } from '../define/info/roleRecord';
import type { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import type { BuffInfo } from './battleBuff';

export const FIELD_WIDTH = 586;
export const FIELD_HEIGHT = 918;
const PLAYER_HOUSE_Y = 883;
const ENEMY_HOUSE_Y = 35;
/** Returns the position of a camp's house, in logic units. */
export const getHousePosition = (campId: CampId): XY => ({
  x: FIELD_WIDTH / 2,
  y: campId === PLAYER_CAMP ? PLAYER_HOUSE_Y : ENEMY_HOUSE_Y,
});

/** Sizes of the displayed scene and of the battlefield, in logic units. */
export interface SceneSizeInfo {
  sceneLogicWidth: number;
  sceneLogicHeight: number;
  battleLogicWidth: number;
  battleLogicHeight: number;
}

const ROLE_DIRECTORY = 'res/battle/role';
const AVATAR_SUFFIXES: Record<string, string> = { spn: '.json', mc: '_mc.json' };
/** Example: "res/battle/role/wolf/wolf_mc.json". */
const avatarPathOf = (type: string, name: string): string =>
  `${ROLE_DIRECTORY}/${name}/${name}${AVATAR_SUFFIXES[type] ?? '.png'}`;
const timelinePathOf = (directory: string, file: string): string =>
  `${ROLE_DIRECTORY}/${directory}/${file}.json`;

/** Completes the records with which a battle starts. */
export const BattleGeneralUtils = {
  buildBattleSceneSize(param: BattleConfig): SceneSizeInfo {
    const scale = param.battleScreenSizeScale || 1;
    const { battleSceneUIWidth: width, battleSceneUIHeight: height } = param;
    const hasFixedSize = width !== undefined && height !== undefined;
    const sceneLogicWidth = hasFixedSize ? width : FIELD_WIDTH * scale;
    const sceneLogicHeight = hasFixedSize ? height : FIELD_HEIGHT * scale;
    return {
      sceneLogicWidth,
      sceneLogicHeight,
      battleLogicWidth: param.battleSceneInitWidth || sceneLogicWidth,
      battleLogicHeight: param.battleSceneInitHeight || sceneLogicHeight,
    };
  },

  fixCampInfoHash(camps: Record<string, CampInfo>): void {
    for (const key of Object.keys(camps))
      BattleGeneralUtils.fixCampInfo(Number.parseInt(key, 10) as CampId, camps[key]);
  },
  fixCampInfo(campId: CampId, camp: CampInfo): void {
    camp.campId = campId;
    for (const role of camp.roleInfoList ?? []) {
      role.baseInfo.campId = campId;
      BattleGeneralUtils.fixRoleInfo(role);
    }
  },
  /** Expands bare names of avatars and scripts to paths, and sets the bonuses against other jobs. */
  fixRoleInfo(role: RoleInfoRecord): void {
    const { defineData: define } = role;
    const name = define.avatarPath;
    // Records with a path were completed before, including their bonuses.
    if (!name || name.includes('/')) return;
    define.repression = RoleData.getRepressionInfo(define.roleJob);
    define.avatarPath = avatarPathOf(define.avatarType, name);
    for (const skill of role.skillInfo?.skillInfoList ?? []) {
      if (!skill.timelinePath) console.error(`error skillInfo.timelinePath ${skill.skillId}`);
      else if (!skill.timelinePath.includes('/'))
        skill.timelinePath = timelinePathOf(name, skill.timelinePath);
    }
  },

  // All below is unused so far, meant for scripts that apply buffs of the buff table, and for merging the inputs of two
  // records.
  /** Creates a buff that causes damage over time, as defined in the buff table. */
  buildConfigBuffData(
    owner: BattleSceneRole,
    target: BattleSceneRole,
    buffId: number,
    skillInfo: SceneRoleSkillInfo | null,
  ): BuffInfo | null {
    const row = BattleBuffData.getBuffData(buffId);
    if (!row) return null;
    const ownerRoleId = owner.getInfo().id;
    return {
      // Can be the ID of another buff. `BattleBuffManagerPlugin` then assigns a unique one.
      defineId: 100 * buffId + Math.abs(ownerRoleId),
      configId: buffId,
      effectType: effects.damage.id,
      effectParam: {
        causeDamageType: AmountType.attack,
        causeDamageValue: row.damageParameters,
        causeRealDamageType: Element.none,
      },
      isBad: row.isBad === 1,
      masterBuffId: -1,
      skillInfo,
      triggerType: BuffTrigger.interval,
      triggerParam: { deltTime: row.triggerInterval },
      endTriggerType: BuffEnd.fixedTime,
      endTriggerParam: { fixedTime: row.time },
      composeType: row.repeat,
      maxComposeNum: row.maxNum,
      ownerRoleId,
      ownerRole: owner,
      targetRoleId: target.getInfo().id,
      targetRole: target,
      viewType: 0,
      viewParam: null,
      dispelType: 0,
      buffTagType: row.buffType,
    };
  },

  /** Adds the inputs of one record to another, frame by frame. */
  mergeBattleOperate(target: UserCtlData, source: UserCtlData | null | undefined): void {
    const targetInputs = target as Record<string, Record<number, unknown[]>>;
    for (const [kind, frames] of Object.entries(source ?? {})) {
      targetInputs[kind] ??= {};
      for (const frame of Object.keys(frames).map(Number)) {
        targetInputs[kind][frame] ??= [];
        targetInputs[kind][frame].push(...(frames as Record<number, unknown[]>)[frame]);
      }
    }
  },
};
