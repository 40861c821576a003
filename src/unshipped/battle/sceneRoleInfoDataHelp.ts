// For battles without a server. Creates parts of role records from table rows or default values.

import { PLAYER_CAMP } from '../../battle/define/camps';
import type {
  HeroRecord,
  RoleBaseInfo,
  RoleDefineData,
  SkillList,
  SkillRecord,
} from '../../battle/define/info/roleRecord';
import { AIType } from '../../battle/define/info/roleRecord';
import { SceneObjectType } from '../../battle/define/info/sceneObjectInfo';
import { Attr } from '../../data/props';
import type { UnitRow } from '../../data/rows';
import { SkillData } from '../../data/skillData';

/** Value of a skill row's `activeSkill`. */
const PASSIVE_SKILL = 2;
/** Default properties of a role record. Chances and bonuses are in basis points. */
const DEFAULTS: Record<number, number> = {
  [Attr.hp]: 100,
  [Attr.maxHp]: 150,
  [Attr.atk]: 10,
  [Attr.def]: 5,
  [Attr.addCrit]: 1500,
  [Attr.addCritDamage]: 15000,
  [Attr.addDodge]: 0,
  [Attr.addDodgeOff]: 10000,
  [Attr.atkSpeed]: 100,
  [Attr.moveSpeed]: 100,
  [Attr.damageUp]: 0,
  [Attr.damageDown]: 0,
  [Attr.addDcrit]: 0,
  [Attr.addKill]: 10000,
  [Attr.killResistance]: 0,
  [Attr.cdDesc]: 0,
};

const DEFAULT_DEFINITION: RoleDefineData = {
  defineId: 1,
  defineType: SceneObjectType.role,
  height: 80,
  roleJob: 1,
  monsterId: -1,
  avatarType: 'fgui',
  avatarPath: '',
  bornTime: 800,
  quality: 1,
  attackRange: 160,
  maxSpeed: 120,
  hitLastTime: 300,
};

export const SceneRoleInfoDataHelp = {
  getHeroInfo: (_row?: UnitRow): Partial<HeroRecord> => ({}),

  getRoleDefineInfo(row?: UnitRow): RoleDefineData {
    if (!row) return { ...DEFAULT_DEFINITION };
    return {
      ...DEFAULT_DEFINITION,
      defineId: row.id,
      height: row.avatarHeight,
      roleJob: row.type,
      avatarType: row.avatarType,
      avatarPath: row.avatarPath,
      bornTime: row.appearAniTime,
      attackRange: row.atkRange,
      maxSpeed: row.moveSpeed,
      hitLastTime: row.hitTime,
    };
  },

  getSceneRoleInfo: (): RoleBaseInfo => ({
    id: 1,
    campId: PLAYER_CAMP,
    teamId: PLAYER_CAMP,
    x: 320,
    y: 100,
    aiType: AIType.walking,
    battleLevel: 1,
    vx: 0,
    vy: -1,
    roleLevel: 1,
  }),

  getRolePropInfo: (values: Record<number, number>): { propValues: Record<number, number> } => ({
    propValues: Object.fromEntries(Object.keys(DEFAULTS).map((id) => [id, values[Number(id)]])),
  }),
  getRolePropInfoDefault: (): { propValues: Record<number, number> } => ({ propValues: { ...DEFAULTS } }),

  getRoleSkillInfo(ids?: string): SkillList {
    const skillIds = (ids ?? '').split('#').map(Number);
    const skills = skillIds
      .filter((id) => id > 0)
      .map((id) => SceneRoleInfoDataHelp.getBattleSkillInfo(id, /* level */ 1, /* awaken */ 1));
    return { skillInfoList: skills.filter((skill) => skill !== null) };
  },

  getBattleSkillInfo(skillId: number, level: number, awaken: number): SkillRecord | null {
    const row = SkillData.getSkillCfg(skillId);
    if (!row) return null;
    return {
      skillId,
      skillCD: row.skillCD,
      attackRange: row.attackRange,
      skillLevel: level,
      skillAwaken: awaken,
      skillType: row.skillType,
      releaseType: row.releaseType,
      releaseRange: row.releaseRange,
      timelinePath: row.timelinePath,
      priority: row.priority,
      isPassive: row.activeSkill === PASSIVE_SKILL,
      skillParams: row.skillParams,
      skillWaveCount: row.skillHitCount,
      skillWaveCD: row.skillHitCD,
      initSkillCD: row.preloadTime,
      isShared: row.isShared,
      job: row.job,
    };
  },
};
