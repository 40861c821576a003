// Events on the dispatcher of a battle, with their data. Scripts can listen to them by name. Prefixes:
//
//   RE, RME    roles                         BBE, BSE, IE   new bullets, new snares, both on the field
//   RDE        damage and heals              BRE, PME       the battle itself
//   SE         skills                        BG             progress, for scripts and the view
//   BE         buffs                         EE, UE         requests to the view
//   BRLE       forced moves of a role        CE, BUCE       ticks and button inputs: `battleDispatcher.ts`
//
// Events of services may have the same prefixes with other meanings.

import type { CampId } from '../base/ids';
import type { Avatar } from './define/avatar/avatarProxy';
import type { DamageInfo, DamageRequest, HealRequest, RoleDeathNotice } from './define/damage/damageRecords';
import type { RoleInfoRecord } from './define/info/roleRecord';
import type { SceneHeroInfo } from './define/info/sceneHeroInfo';
import type { SceneRoleBuffState } from './define/info/sceneRoleBuffState';
import type { SceneRoleSkillInfo, SkillUseParam } from './define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from './define/object/battleSceneRole';
import type { BaseSceneObject, BattleSceneAvatarView } from './define/object/sceneObjects';
import type { FollowRequest, RoleEffect, SceneEffect, SkillSound, TweenRequest } from './define/viewRequests';
import type { BattleEndRequest } from './mode/battleEndPlugins';
import type { SpawnGroup } from './mode/monsterWaves';
import type { CardEffectEvent } from './mode/rogueEffects';
import type { SummonRequest } from './mode/summonPlugins';
import type { BattleBuff, BuffInfo } from './model/battleBuff';
import type { SkillItem } from './model/itemsModel';
import type { CardOffer } from './model/rogue/rogueOffers';
import type { SkillEvent } from './model/skillModel';
import type { DispelRequest } from './rules/buff/battleBuffDispelPlugin';
import type { BurstRequest } from './rules/buff/battleRoleBuffTagBurstPlugin';
import type { BulletRequest } from './rules/bullet/sceneBulletManagerPlugin';
import type { MoveRequest } from './rules/move/battleRoleMovePlugin';
import type { StrikeFlyRequest } from './rules/move/battleRoleStrikeFlyPlugin';
import type { SkillReplacement } from './rules/skill/roleSkillCntrl';
import type { SnareRequest } from './rules/snare/sceneSnareManagerPlugin';

interface RoleEventData {
  sceneRole: BattleSceneRole;
}
interface RoleIdEventData {
  sceneRoleId: number;
}
interface BuffEventData {
  battleBuff: BattleBuff;
}

declare module './core/scene/battleDispatcher' {
  interface BattleEvents {
    // Roles.
    RE_addRoleByInfo: { roleInfo: RoleInfoRecord };
    /** Summons a unit with a part of its summoner's properties. */
    RE_addRoleByRoleProp: SummonRequest;
    RE_changeManualCtrl: { targetRole: BattleSceneRole | null; isCtrl: boolean };
    RE_heal: DamageInfo;
    RE_roleAdded: RoleEventData;
    RE_roleBeforeDead: RoleDeathNotice;
    RE_roleBuffStateChange: RoleIdEventData & { buffState: SceneRoleBuffState };
    RE_roleDamage: DamageInfo;
    RE_roleDead: RoleDeathNotice;
    /** Hit points or their maximum have changed. There is no mana ("Mp") so far. */
    RE_roleHpMpChange: RoleIdEventData;
    /** Fired before the role is disposed. */
    RE_rolePrevDispose: RoleEventData;
    RE_rolePropChange: RoleIdEventData & { prop: unknown };
    RE_roleRemoved: RoleEventData;
    RE_roleRevived: RoleEventData;
    RE_sharedObjUpdated: RoleEventData & { key: string; value: unknown; updateRole: BattleSceneRole };
    RME_bossAdded: RoleEventData;
    RME_houseAdded: RoleInfoRecord;

    // Requests for damage and heals.
    RDE_skillDirectDamage: DamageRequest;
    RDE_skillDirectHeal: HealRequest;
    RDE_bulletDirectDamage: DamageRequest;
    RDE_bulletDirectHeal: HealRequest;
    RDE_snareDirectDamage: DamageRequest;
    RDE_snareDirectHeal: HealRequest;
    RDE_geneCauseHeal: HealRequest;
    RDE_buffCauseDamage: DamageRequest;
    RDE_buffCauseHeal: HealRequest;
    RDE_buffKill: DamageRequest;
    // Stages of such a request.
    RDE_onStartCalcRoleDamage: DamageInfo;
    RDE_damageMiss: DamageInfo;
    RDE_beforeCalcRoleDamage: DamageInfo;
    RDE_beforeRoleDamage: DamageInfo;
    RDE_beforeDeathblow: DamageInfo;

    // Skills.
    SE_addRoleExtraSkill: { sourceRoleId: number; skillIds: number[] };
    SE_changeRoleAtkSkill: SkillReplacement;
    SE_resetRoleSkillTriggerEnv: { sourceRoleId: number; skillId: number };
    SE_roleSkillBreak: { roleId: number };
    SE_roleSkillBroken: SkillEvent;
    SE_roleSkillFinish: SkillEvent;
    SE_roleSkillSoundPlayStop: SkillSound;
    SE_roleUseSkill: SkillEvent;
    SE_useLeaderSkill: { skillId: number; param: SkillUseParam };

    // Buffs.
    BE_addBuffToRole: { buffInfo: BuffInfo };
    /** Fired after the effect of a new buff has started. `BE_buffAdded` starts it. */
    BE_afterBuffAdded: BuffEventData;
    BE_afterBuffRemoved: BuffEventData;
    BE_buffAdded: BuffEventData;
    BE_buffRemoved: BuffEventData;
    BE_burstRoleTagBuff: BurstRequest;
    BE_dispelRoleBuff: DispelRequest;
    BE_removeBuffFromRole: { roleId: number; buffDefineId: number };

    // Items, which are bullets and snares: requests for new ones, and changes on the field.
    BBE_addBulletByInfo: BulletRequest;
    BSE_addSnareByInfo: SnareRequest;
    IE_itemAdded: { item: SkillItem };
    // Forced moves of a role.
    BRLE_roleMove: MoveRequest;
    BRLE_strikeFlyRole: StrikeFlyRequest;

    // The battle itself.
    BRE_notifyBattleEnd: BattleEndRequest;
    /** The battle is left, and will restart. No sender so far. */
    BRE_battleRestart: null;
    /** The view has entered or left the background. No sender so far: see `BattleUIModel`. */
    BRE_switchBackground: null;
    PME_pveBossAboutToRefresh: { refreshCfg: SpawnGroup; warnType: number };
    // Heroes of the player.
    BattleHeroEvent_awake_hero: SceneHeroInfo;
    BattleHeroEvent_hero_level_up: SceneHeroInfo;
    BattleHeroEvent_refresh_hero: null;
    // Cards.
    /** A picked card takes effect. */
    BattleRogueEvent_add_rogue_effect: CardEffectEvent;
    /** Cards are offered. */
    BattleRogueEvent_trigger_rouge: CardOffer;
    /** The cards of the current offer were replaced. */
    battlerogueevent_trigger_rouge_refresh_card: CardOffer;
    /** Number of offers that the dice have won. */
    BattleRogueEvent_play_rogue_num: number;
    /** A card was picked. */
    BG_rogue: { id: number; wave: number; isBoss: boolean };

    // Requests to the view.
    EE_afterBuffAdded: RoleEffect;
    EE_afterBuffRemoved: string;
    UE_addSceneEffect: SceneEffect;
    UE_removeSceneEffect: { avatar: Avatar };
    /** `isBack`: whether the view is in the background. No sender so far: see `BattleUIModel`. */
    UE_enterBackground: { isBack: boolean };
    UE_shakeSceneEffect: { sourceRole: BattleSceneRole | null; shakeType?: number };
    UE_showBattlePause: null;
    guide_SIMULATION_DOWN: { x: number; y: number };
    guide_SIMULATION_SWITCH_DONE: boolean;
    UE_showBattleHelper: { mgrClock: boolean };
    /** The handler sets `closed` if a dialog was open. */
    UE_closeBattlePanel: { closed: boolean };
    UE_timelineAddAvatar: {
      avatar: Avatar;
      sourceRole?: BattleSceneRole | null;
      skillInfo?: SceneRoleSkillInfo | null;
    };
    /** `avatar` can also be the object on the field that loses its avatar. */
    UE_timelineAvatarDispose: { avatar: Avatar | BaseSceneObject };
    UE_timelineAvatarFollow: FollowRequest;
    UE_timelineAvatarTweenAnim: TweenRequest;
    UE_timelineSceneAvatarViewAdd: { avatarView: BattleSceneAvatarView };

    // No listeners so far: for scripts that wait for them, and for views that show more of a battle.
    RE_addShield: RoleEventData & { addShieldValue: number };
    RE_roleBeginFallDown: RoleIdEventData;
    RE_roleDisposed: RoleIdEventData;
    RE_roleDying: RoleDeathNotice;
    RE_roleRemoving: RoleEventData;
    RE_shieldAttacked: RoleEventData & { atkValue: number };
    RDE_hpChange: DamageInfo;
    SE_roleUseSpecSkillEffect: {
      sourceRole: BattleSceneRole | null;
      skillInfo: SceneRoleSkillInfo;
      specSkillLoopTimes: number;
    };
    /** Fired before `BE_buffAdded`, so that scripts can remove the buff before it takes effect. */
    BE_onBuffAdd: BuffEventData;
    BE_onBuffRemove: BuffEventData;
    BE_onBurstRoleTagBuff: BurstRequest;
    BE_roleSpecBuffChanged: RoleIdEventData & { buffType: number; isAdd: boolean };
    IE_itemDisposed: { itemId: number };
    IE_itemPrevDispose: { item: SkillItem };
    IE_itemRemoved: { item: SkillItem };
    IE_itemRemoving: { item: SkillItem };
    BRE_battleEnd: { winCampId: CampId };
    /** Requests that the view enters or leaves the background. */
    BRE_trySwitchBackground: { isBack: boolean };
    /** The last monster or a house was destroyed. */
    BG_gamePlayOver: {
      isWin: boolean;
      winCampId: CampId;
      winHouseRole: BattleSceneRole | undefined;
      loseCampId: CampId;
      loseHouseRole: BattleSceneRole | undefined;
    };
    BG_show_hero: readonly (SceneHeroInfo | null | undefined)[];
    UE_hideUI: { hideTime: number };
    UE_showRogueChooseView: CardOffer;
  }
}
