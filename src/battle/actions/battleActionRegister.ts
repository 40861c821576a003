import { type ActionClass, TimelineActionFactory } from '../core/timeline/factory';
import { TimelineUtilFunc, type UtilFunction } from '../core/timeline/utilFunc';
import type { BattleActions } from '../define/actions';
import { AddBulletAction } from './addBulletAction';
import { AddSnareAction } from './addSnareAction';
import { AddSkillBuffAction, DispelRoleBuffAction } from './buffActions';
import { SkillDamageAction, SkillHealAction } from './damageActions';
import { SkillRoleMoveAction, WaitAnimTimeAction } from './moveActions';
import { SCRIPT_FUNCTIONS } from './scriptUtils';
import { SelectTargetAction } from './selectTargetAction';
import {
  AddAvatarToSceneAction,
  AddDbAvatarAction,
  AddFGuiAvatarAction,
  AddMcAvatarAction,
  AddSpineAvatarAction,
  AddTestHeroRoleAction,
  AvatarTweenAnimAction,
  DisposeAvatarAction,
  PauseResumeAnimAction,
  PlayAnimAction,
  PlayStopSkillSoundAction,
  SceneShakeEffectAction,
  ShowHideBattleUIAction,
} from './viewActions';

/** Action classes by their type in script files. */
const BATTLE_ACTIONS = {
  battle_addTestRole: AddTestHeroRoleAction,
  battle_addFGuiAvatar: AddFGuiAvatarAction,
  battle_addDbAvatar: AddDbAvatarAction,
  battle_addSpnAvatar: AddSpineAvatarAction,
  battle_addMcAvatar: AddMcAvatarAction,
  battle_showAvatar: AddAvatarToSceneAction,
  battle_playAnim: PlayAnimAction,
  battle_playSkillSound: PlayStopSkillSoundAction,
  battle_avatarTweenAnim: AvatarTweenAnimAction,
  battle_pauseAnim: PauseResumeAnimAction,
  battle_disposeAvatar: DisposeAvatarAction,
  battle_hideBattleUI: ShowHideBattleUIAction,
  battle_sceneShake: SceneShakeEffectAction,
  battle_waitAnimTime: WaitAnimTimeAction,
  battle_addRoleBullet: AddBulletAction,
  battle_selectTarget: SelectTargetAction,
  battle_skillDirectDamage: SkillDamageAction,
  battle_skillDirectHeal: SkillHealAction,
  battle_addRoleBuff: AddSkillBuffAction,
  battle_roleMove: SkillRoleMoveAction,
  battle_addRoleSnare: AddSnareAction,
  battle_dispelRoleBuff: DispelRoleBuffAction,
} satisfies Record<keyof BattleActions, ActionClass>;

/** Passes omitted arguments as undefined, because scripts can only write null. */
const nullToUndefined = (func: UtilFunction): UtilFunction =>
  function (...values: unknown[]) {
    for (let i = 0; i < values.length; i++) values[i] ??= undefined;
    return func.apply(this, values as never[]);
  };

/** Registers actions and functions for scripts. Call both once per process, before the first script is created. */
export const BattleActionRegisterUtil = {
  registerBattleActions(): void {
    for (const [type, cls] of Object.entries(BATTLE_ACTIONS)) TimelineActionFactory.regAction(type, cls);
  },
  registerBattleUtilFunc(): void {
    for (const [name, func] of Object.entries(SCRIPT_FUNCTIONS))
      TimelineUtilFunc.registerFunc(name, nullToUndefined(func));
  },
};
