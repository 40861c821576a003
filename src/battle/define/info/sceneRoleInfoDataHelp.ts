// Nothing in the game uses this yet: for battles without a server. It makes parts of role records, from the rows of
// units and skills, or with values that any role can fight with.

import { SkillData } from '../../../data/levelData';
import type { UnitBasicSettingRow } from '../../../data/rows';
import { PLAYER } from '../camps';
import type { HeroRecord, RoleBaseInfo, RoleDefineData, SkillRecord, SkillSection } from './roleRecord';

/** What a role record built by a mode takes from a list of values. */
const PROPS = [3, 4, 1, 2, 5, 6, 7, 8, 9, 10, 11, 12, 31, 32, 33, 18];
const DEFAULTS: Record<number, number> = {
  3: 100,
  4: 150,
  1: 10,
  2: 5,
  5: 1500,
  6: 15000,
  7: 0,
  8: 10000,
  9: 100,
  10: 100,
  11: 0,
  12: 0,
  31: 0,
  32: 10000,
  33: 0,
  18: 0,
};

export const SceneRoleInfoDataHelp = {
  getHeroInfo: (_row?: UnitBasicSettingRow): Partial<HeroRecord> => ({}),

  getRoleDefineInfo: (row?: UnitBasicSettingRow): RoleDefineData => ({
    defineId: row ? row.id : 1,
    defineType: 1,
    height: row ? row.avatarHeight : 80,
    roleJob: row ? row.type : 1,
    monsterId: -1,
    avatarType: row ? row.avatarType : 'fgui',
    avatarPath: row ? row.avatarPath : '',
    bornTime: row ? row.appearAniTime : 800,
    quality: 1,
    attackRange: row ? row.atkRange : 160,
    maxSpeed: row ? row.moveSpeed : 120,
    hitLastTime: row ? row.hitTime : 300,
  }),

  getSceneRoleInfo: (): RoleBaseInfo => ({
    id: 1,
    campId: PLAYER,
    teamId: PLAYER,
    x: 320,
    y: 100,
    aiType: 2,
    battleLevel: 1,
    vx: 0,
    vy: -1,
    roleLevel: 1,
  }),

  getRolePropInfo: (values: Record<number, number>): { propValues: Record<number, number> } => ({
    propValues: Object.fromEntries(PROPS.map((id) => [id, values[id]])),
  }),
  getRolePropInfoDefault: (): { propValues: Record<number, number> } => ({ propValues: { ...DEFAULTS } }),

  getRoleSkillInfo(ids?: string): SkillSection {
    const skillInfoList: SkillRecord[] = [];
    for (const id of (ids ?? '').split('#').map(Number)) {
      const skill = id > 0 ? SceneRoleInfoDataHelp.getBattleSkillInfo(id, 1, 1) : null;
      if (skill) skillInfoList.push(skill);
    }
    return { skillInfoList };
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
      isPassive: row.activeSkill === 2,
      skillParams: row.skillParams,
      skillWaveCount: row.skillHitCount,
      skillWaveCD: row.skillHitCD,
      initSkillCD: row.preloadTime,
      isShared: row.isShared,
      job: row.job,
    };
  },
};
