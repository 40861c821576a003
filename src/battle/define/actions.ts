// All that a script can do in a battle: its actions, each with the data that it takes. Texts are expressions where
// nothing else is said; tags name other nodes of the same script.

import type { BattleEvents } from '../core/scene/battleDispatcher';
import type { FlowActions } from '../core/timeline/controlActions';
import type { AvatarContainer } from './avatar/avatarProxy';
import type { AvatarKind } from './avatar/avatarProxyFactory';
import type { RoleInfoRecord } from './info/roleRecord';

/** Whom a selection looks at. A bewitched role takes friends for enemies. */
export const TargetFilter = {
  lockTarget: 0,
  enemies: 1,
  friendsAndSelf: 2,
  friends: 3,
  all: 4,
  ownHouse: 5,
  enemyHouse: 6,
  enemiesNotAttacked: 7,
} as const;

/** What an amount is a percentage of; "fixed" is the amount itself. */
export const Measure = { attack: 0, fixed: 1, maxHp: 2, hp: 3 } as const;

export const Element = { none: 0, ice: 1, fire: 2, thunder: 3 } as const;

/** What bullets and snares do. `damage` and `heal` are a percentage of their owner's attack. */
export const ItemEffect = { none: 0, damage: 1, heal: 2, fixedDamage: 3, fixedHeal: 4 } as const;

/** How scripts move roles; there is no 5. */
export const RoleMove = {
  fixedDirection: 0,
  toTargetBack: 1,
  gravity: 2,
  toPoint: 3,
  randomDirection: 4,
  roundTarget: 6,
} as const;

export const BulletMove = {
  straight: 1,
  homing: 2,
  thunder: 3,
  outAndBack: 4,
  fallFromSky: 5,
  mirror: 6,
  curve: 7,
  fixedAngle: 8,
} as const;

/** `follow`: the snare goes after a role or a point. */
export const SnareMove = { stay: 1, follow: 2 } as const;
/** `times`: it acts for the first time after a while, then at intervals, and lies for so long. */
export const SnareTrigger = { times: 1 } as const;

/** When a buff acts. */
export const BuffTrigger = { immediately: 0, interval: 1, both: 2 } as const;
export const BuffEnd = { once: 0, fixedTime: 1 } as const;
/**
 * What happens when the role already has the same buff. `refresh`: its time begins anew, and it counts once more;
 * `stack`: each has a time of its own; `single`: the new one does nothing.
 */
export const BuffCompose = { refresh: 0, stack: 1, single: 2 } as const;

export type OneOf<T> = T[keyof T];

export interface SelectTargetData {
  varName: string;
  keepExistRole?: boolean;
  positionBaseVarName: string;
  offsetXY?: string[];
  /** Yields a `TargetFilter`. */
  targetFilterType: string;
  /** "1": houses too. */
  game_targetFilterHouseType?: string;
  areaType: number;
  areaParam?: string[];
  selfRoleRadius?: string;
  /** One expression a line. */
  excludeRoleList?: string;
  maxTargetCount?: string;
  /** 1 shuffles. */
  sortType?: number;
  sortPropName?: number | string;
  propLowFirst?: boolean;
  hpPercentLowFirst?: boolean;
  nearFirst?: boolean;
  forceChangeAtkTarget?: boolean;
}

export interface HealData {
  varName: string;
  expression: string;
  /** Yields a `Measure`. */
  damageType: string;
  mustCrit?: boolean;
}
export interface DamageData extends HealData {
  realDamageType?: string;
  damageSource?: string;
  mustHit?: boolean;
  /** Percent points. */
  addHit?: number;
  addCrit?: number;
}

export interface BulletData {
  targetName?: string;
  bulletEmitter?: string;
  moveType: OneOf<typeof BulletMove>;
  moveParam?: string[];
  offsetXY?: string[];
  offsetDeep?: number;
  scale?: string[];
  effectType: OneOf<typeof ItemEffect>;
  effectParam?: string;
  realDamageType?: number;
  maxSpeed: string;
  /** 0 round, 1 rectangle. */
  shapeType?: number;
  shapeParam?: string[];
  burstRange?: string;
  reflectTimes?: string;
  reflectCount?: string;
  throughTimes?: string;
  bulletCount: string;
  splitAngle?: string;
  lifeTime?: string;
  lifeTimeNotReset?: boolean;
  filterHouse?: string;
  irresistible?: boolean;
  loop?: boolean;
  avatarType?: string;
  avatarPath?: string;
  animName?: string;
  callAddedTag?: string;
  callEffectTag?: string;
  callOnReflectTag?: string;
  callOnDisposeTag?: string;
  callOnReflectOnWallTag?: string;
}

export interface BuffData {
  /** Yields the role itself, not its id. */
  targetRoleId: string;
  defineId: string;
  maxComposeNum: string;
  masterBuffId?: string;
  /** Number of one of the `effects`, which say its parameters. */
  effectType: number;
  effectParam?: object;
  triggerType: OneOf<typeof BuffTrigger>;
  triggerParam?: { deltTime?: string };
  endTriggerType: OneOf<typeof BuffEnd>;
  endTriggerParam?: { fixedTime?: string };
  composeType: OneOf<typeof BuffCompose>;
  isBad?: boolean;
  dispelType?: number;
  viewType?: number;
  viewParam?: {
    avatarType: AvatarKind;
    avatarPath: string;
    animName: string;
    /** The clip that goes on for ever when `animName` has ended. */
    loopAnimName?: string;
    offsetXY?: number[];
    scale?: number[];
    /** 1 turned once to where the role looks, 2 always. */
    bindRoleDir?: 1 | 2;
    fixedDir?: boolean;
    parentContainerLayer?: string;
  };
  buffTagType?: number;
  buffAddEffectTag?: string;
  buffBeforeTriggerTag?: string;
  buffEndEffectTag?: string;
}

export interface DispelData {
  varName: string;
  defineId?: string;
  isBad?: boolean;
  /** Numbers of effects, such as "5, 11". */
  dispelEffectList?: string;
  revertDispel?: boolean;
}

export interface SnareData {
  followSource: string;
  offsetXY?: string[];
  scale?: string[];
  offsetDeep?: number;
  followTarget?: string;
  effectType: OneOf<typeof ItemEffect>;
  effectParam?: string;
  realDamageType?: number;
  triggerType: OneOf<typeof SnareTrigger>;
  triggerParam: string[];
  moveType: OneOf<typeof SnareMove>;
  moveParam?: string[];
  /** The node that picks the roles under the snare. */
  selectTargetTag: string;
  avatarType?: string;
  avatarPath?: string;
  animName?: string;
  callAddedTag?: string;
  callEffectTag?: string;
}

export interface MoveData {
  varName: string;
  moveType: OneOf<typeof RoleMove>;
  moveParam: string[];
}

export interface AddAvatarData {
  avatarPath: string;
  varName: string;
}

export interface ShowData {
  varName: string;
  parentContainerType?: 'globalUI' | 'sceneUI' | 'itemContainer';
  parentContainerLayer?: string;
  parentContainerVarName?: string;
  offsetXY?: string[];
  scale?: string[];
  /** Name of a variable. */
  followSource?: string;
  fullScreenEffect?: boolean;
  uiGardType?: number;
  asSceneItem?: boolean;
  offsetDeep?: number;
}

export interface PlayData {
  varName: string;
  /** Name of a clip. */
  animName: string;
  /** ms */
  fadeInTime?: number;
  loop?: boolean;
  autoIdle?: boolean;
  disposeAfterAnim?: boolean;
}

export interface PauseData {
  varName: string;
  pauseAnim?: boolean;
}

export interface TweenData {
  varName: string;
  propName: keyof AvatarContainer;
  fadeInTime: string;
  initValue?: string;
  finalValue: string;
}

export interface TestRoleData {
  roleData: RoleInfoRecord;
  varName?: string;
  avatarName?: string;
}

export interface BattleActions {
  battle_selectTarget: SelectTargetData;
  battle_skillDirectDamage: DamageData;
  battle_skillDirectHeal: HealData;
  battle_addRoleBullet: BulletData;
  battle_addRoleBuff: BuffData;
  battle_dispelRoleBuff: DispelData;
  battle_addRoleSnare: SnareData;
  battle_roleMove: MoveData;
  /** ms; in a normal attack, the faster the role strikes, the shorter the wait. */
  battle_waitAnimTime: { expression: string; varName: string };

  battle_addMcAvatar: AddAvatarData;
  battle_addSpnAvatar: AddAvatarData;
  battle_addFGuiAvatar: AddAvatarData;
  battle_addDbAvatar: AddAvatarData;
  battle_showAvatar: ShowData;
  battle_playAnim: PlayData;
  battle_pauseAnim: PauseData;
  battle_disposeAvatar: { varName: string };
  battle_avatarTweenAnim: TweenData;
  battle_sceneShake: { effectType?: number };
  battle_playSkillSound: { soundPath: string; isStop?: boolean };
  /** ms */
  battle_hideBattleUI: { deltTime: number };
  battle_addTestRole: TestRoleData;
}

type OfKind<P extends string> = Extract<keyof BattleEvents, `${P}_${string}`>;
/** What scripts may listen to. */
export type ScriptEvent = OfKind<'RE' | 'RDE' | 'SE' | 'BE' | 'IE' | 'BRLE' | 'BattleHeroEvent' | 'BG'>;

/** With those of the language: waits, branches, loops, variables, listeners and procedures. */
export interface ScriptActions extends BattleActions, FlowActions {
  addListener: { eventName: ScriptEvent; expression?: string };
}
