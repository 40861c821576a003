import { reportError } from '../../../base/report';
import { Attr } from '../../../data/props';
import { RoleData } from '../../../data/roleData';
import type { UnitRow } from '../../../data/rows';
import { SkillData } from '../../../data/skillData';
import { splitList } from '../../../data/tables';
import { ENEMY_CAMP } from '../camps';
import type { RoleBaseInfo, RoleDefineData, RoleInfoRecord, SkillRecord } from './roleRecord';
import { SceneObjectType } from './sceneObjectInfo';

/** Creates role records for battles from the rows of units and skills. */
export const CreateMonsterData = {
  createData(unitId: number, entityId: number, x = 0, y = 0): RoleInfoRecord {
    const row = RoleData.getRoleCfg(unitId);
    if (!row) throw new Error(`no unit ${unitId} for a role of the battle`);
    return CreateMonsterData.createSceneRoleInfoData(row, entityId, x, y);
  },
  createSceneRoleInfoData(row: UnitRow, entityId: number, x: number, y: number): RoleInfoRecord {
    return {
      baseInfo: CreateMonsterData.createRoleBaseInfo(row, entityId, x, y),
      defineData: CreateMonsterData.createRoleDefineData(row),
      skillInfo: CreateMonsterData.createRoleSkillInfo(row),
      propInfo: CreateMonsterData.createRolePropInfo(row),
    };
  },
  createRoleBaseInfo(row: UnitRow, id: number, x: number, y: number, camp = ENEMY_CAMP): RoleBaseInfo {
    const { aiType } = row;
    // `vy: 1` faces down, towards the player's house.
    return { id, aiType, campId: camp, teamId: camp, battleLevel: 1, x, y, vx: 0, vy: 1, roleLevel: 1 };
  },
  createRoleDefineData(row: UnitRow): RoleDefineData {
    return {
      defineId: row.id,
      defineType: SceneObjectType.role,
      height: row.avatarHeight,
      quality: 1,
      avatarType: row.avatarType,
      avatarPath: row.avatarPath,
      roleJob: row.type,
      attackRange: row.atkRange,
      maxSpeed: row.moveSpeed,
      bornTime: row.appearAniTime,
      hitLastTime: row.hitTime,
      monsterId: row.id,
      refreshCfg: row,
      repression: RoleData.getRepressionInfo(row.type),
      lockRange: row.lockRange,
    };
  },
  createRoleSkillInfo(row: UnitRow): RoleInfoRecord['skillInfo'] {
    if (!row.replaceSkillId && !row.skillId) {
      reportError(`角色[${row.id}]没有技能 skillId:${row.skillId}`);
      return undefined;
    }
    const skillInfoList: SkillRecord[] = [];
    // `replaceSkillId` comes first, because a role uses the first basic attack in the list.
    const skillIds = [...splitList(row.replaceSkillId), ...splitList(row.skillId)];
    for (const id of skillIds) {
      const skill = CreateMonsterData.createSkillInfo(Number(id));
      if (skill) skillInfoList.push(skill);
      else reportError(`角色[${row.id}]没有在技能表中找到技能 skillId:${id}`);
    }
    return { skillInfoList };
  },
  createSkillInfo(id: number): SkillRecord | undefined {
    const row = SkillData.getSkillCfg(id);
    if (!row) return undefined;
    return {
      skillId: row.id,
      skillLevel: 1,
      skillType: row.skillType,
      priority: row.priority ?? 0,
      skillParams: row.skillParams,
      timelinePath: row.timelinePath,
      isPassive: row.activeSkill !== 1,
      skillWaveCount: 1,
      skillWaveCD: 0,
      skillCD: row.skillCD,
      attackRange: row.attackRange,
      // Cooldown at the start of the battle.
      initSkillCD: row.preloadTime ?? 0,
      job: row.job ?? '',
      isShared: row.isShared ?? 0,
    };
  },
  createRolePropInfo(row: UnitRow): RoleInfoRecord['propInfo'] {
    const propValues: Record<number, number> = {
      [Attr.atk]: row.atk,
      [Attr.def]: row.def,
      [Attr.hp]: row.hp,
      [Attr.maxHp]: row.hp,
      [Attr.addCrit]: row.addCrit,
      [Attr.addCritDamage]: row.addCritDamage,
      [Attr.addDodge]: row.addDodge,
      [Attr.addDodgeOff]: row.addDodgeOff,
      [Attr.atkSpeed]: row.atkSpeed,
      [Attr.moveSpeed]: row.moveSpeed,
      [Attr.atkRange]: row.atkRange,
      [Attr.addKill]: row.addKill ?? 0,
    };
    if (row.lookRange !== undefined) propValues[Attr.findRange] = row.lookRange;
    return { propValues };
  },
};
