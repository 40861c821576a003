import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import type { RoleSkillEffectBase, RoleSkillTriggerBase } from '../../define/info/skillParts';
import { TimelineBasedSkillEffect, TimelineBasedSkillTrigger } from './timelineSkill';

const BY_TIMELINE = 1;

/** There is one kind of skill: that of a script. */
function check(what: string, kind: number): void {
  if (kind !== BY_TIMELINE) reportError(`no skill ${what} of kind ${kind}`);
}

export const SkillEffectFactory = {
  buildSkillEffect(kind: number): RoleSkillEffectBase {
    check('effect', kind);
    return new TimelineBasedSkillEffect();
  },
  buildSkillTrigger(kind: number, battleModel: BattleModel): RoleSkillTriggerBase {
    check('trigger', kind);
    return new TimelineBasedSkillTrigger(battleModel);
  },
};
