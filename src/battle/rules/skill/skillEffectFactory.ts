import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import type { RoleSkillEffectBase, RoleSkillTriggerBase } from '../../define/info/skillParts';
import { TimelineBasedSkillEffect, TimelineBasedSkillTrigger } from './timelineSkill';

/** Type of triggers and effects that run the script of the skill. There are no others so far. */
export const SCRIPT_TYPE = 1;

/** Reports unknown types, which also run the script. */
function checkType(part: string, type: number): void {
  if (type !== SCRIPT_TYPE) reportError(`unknown type of skill ${part}: ${type}`);
}

export const SkillEffectFactory = {
  buildSkillEffect(type: number): RoleSkillEffectBase {
    checkType('effect', type);
    return new TimelineBasedSkillEffect();
  },
  buildSkillTrigger(type: number, battleModel: BattleModel): RoleSkillTriggerBase {
    checkType('trigger', type);
    return new TimelineBasedSkillTrigger(battleModel);
  },
};
