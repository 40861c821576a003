// Access to the tables of skills and buffs.

import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import type { SkillRow } from './rows';
import { byId, groupBy, splitNumbers } from './tables';

/** Cards of the player's collection. */
export const BattleRogueSkillData = { getBattlerogueskillsByJob: groupBy('scriptSetting', (row) => row.job) };
export const BattleBuffData = { getBuffData: byId('skillBuff') };

const skillById = byId('skillBase');
const RELEASE_TYPE_AIMED = 1;
/** Growth of a skill's first parameter per level, as a fraction. */
export const SKILL_GROWTH_PER_LEVEL = 0.2;
export const SkillData = {
  getSkillCfg: skillById,
  /** True for tactics that the player drags to their target. Others start with a tap. */
  isAimed: (id: number): boolean => skillById(id)?.releaseType === RELEASE_TYPE_AIMED,
  /** Returns the description of a skill with its values at a level. */
  describe({ describe, skillParams }: SkillRow, level = 1): string {
    const params = splitNumbers(skillParams);
    const fillText = (firstValue: number): string =>
      NoticeInfoUtil.formatString(describe, { ...params, 0: firstValue });
    const value = Math.round(params[0] * (1 + SKILL_GROWTH_PER_LEVEL * (level - 1)));
    // The tables have no column for limits. Descriptions contain them: "至多50%" means "at most 50%".
    const [, limit = Number.POSITIVE_INFINITY] = /至多(\d+)%/.exec(fillText(params[0])) ?? [];
    return fillText(Math.min(value, Number(limit)));
  },
};
