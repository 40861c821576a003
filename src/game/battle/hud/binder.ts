// Registers the component classes of both battle packages.

import { registerComponents } from '../../comp/componentCntlr';
import { BattleCoreBinder } from '../../ui/BattleCore';
import { BattleUIBinder } from '../../ui/BattleUI';
import {
  B_BattleCardAvatarComp,
  B_BattleCardComp,
  B_BattleCardListComp,
  B_BattleHeroJobComp,
  B_BattleHeroLevelComp,
} from './cards';
import { B_BattleBossTimerComp, B_BattleBubbleTipsComp, B_BattleMonReminderComp } from './hints';
import { B_BattleUIMain } from './mainScreen';
import {
  B_BattleRoguelikeComp,
  B_BattleRoguelikeItem,
  B_BattleRogueTimeComp,
  B_BattleRogueTimeEffectComp,
} from './offer';
import {
  B_BattleHelperMain,
  B_BattleMonsterItem,
  B_BattlePauseMain,
  B_BattleRogueSkillItem,
  B_BattleStrategyItem,
} from './panels';
import { B_BattleRoleBgComp, B_BattleRoleHpComp, B_BattleRoleTalkComp } from './roleBars';
import { B_BattleSkillButtonItem } from './skillButton';
import { B_BattleHurtItem, B_BattleSkillItem } from './statistics';

export function bindBattleComponents(): void {
  // Generated classes, which have a property for each child. Then those with controllers, which replace them.
  BattleCoreBinder.bindAll();
  BattleUIBinder.bindAll();
  registerComponents(
    B_BattleUIMain,
    B_BattleBossTimerComp,
    B_BattleCardListComp,
    B_BattleHeroLevelComp,
    B_BattleHeroJobComp,
    B_BattleCardComp,
    B_BattleCardAvatarComp,
    B_BattleRoguelikeComp,
    B_BattleBubbleTipsComp,
    B_BattleRoguelikeItem,
    B_BattleHelperMain,
    B_BattleSkillButtonItem,
    B_BattlePauseMain,
    B_BattleSkillItem,
    B_BattleHurtItem,
    B_BattleMonsterItem,
    B_BattleRogueSkillItem,
    B_BattleStrategyItem,
    B_BattleRogueTimeComp,
    B_BattleMonReminderComp,
    B_BattleRogueTimeEffectComp,
    B_BattleRoleHpComp,
    B_BattleRoleTalkComp,
    B_BattleRoleBgComp,
  );
}
