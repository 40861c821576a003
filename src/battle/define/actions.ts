// All actions that scripts can use in a battle, with their data. Strings are expressions, unless they name a file, a kind of
// avatar, a layer or an animation, or are noted otherwise. Tags refer to other nodes of the same script. Unless noted
// otherwise, `varName` returns the role or avatar that the action changes.

import type { BattleEvents } from '../core/scene/battleDispatcher';
import type { FlowActions } from '../core/timeline/controlActions';
import type { AnimatedProp } from './avatar/avatarProxy';
import type { AvatarKind } from './avatar/avatarProxyFactory';
import type { RoleInfoRecord } from './info/roleRecord';

/** Roles to select. For a bewitched role, allies and enemies are swapped. */
export const TargetFilter = {
  lockTarget: 0,
  enemies: 1,
  alliesAndSelf: 2,
  allies: 3,
  all: 4,
  ownHouse: 5,
  enemyHouse: 6,
  enemiesNotAttacked: 7,
} as const;

/** What an amount is a percentage of. `fixed` uses the amount itself. */
export const AmountType = { attack: 0, fixed: 1, maxHp: 2, hp: 3 } as const;

export const Element = { none: 0, ice: 1, fire: 2, lightning: 3 } as const;

/** Effects of bullets and snares. `damage` and `heal` are percentages of the owner's attack. */
export const SkillItemEffect = { none: 0, damage: 1, heal: 2, fixedDamage: 3, fixedHeal: 4 } as const;

/** Forced moves of roles. 5 is unused. */
export const RoleMove = {
  fixedDirection: 0,
  offsetFromTarget: 1,
  towardsTarget: 2,
  toPoint: 3,
  randomDirection: 4,
  dashToTarget: 6,
} as const;

export const BulletMove = {
  straight: 1,
  homing: 2,
  riseAndFall: 3,
  outAndBack: 4,
  fallFromSky: 5,
  bounce: 6,
  curve: 7,
  fixedAngle: 8,
} as const;

/** Shape in which a bullet hits roles. */
export const BulletShape = { circle: 0, rectangle: 1 } as const;

/** `follow` moves the snare to a role or a point. */
export const SnareMove = { stay: 1, follow: 2 } as const;
/** `interval` has three parameters in ms: first delay, interval and lifetime. */
export const SnareTrigger = { interval: 1 } as const;

/** When the effect of a buff is applied. */
export const BuffTrigger = { immediately: 0, interval: 1, both: 2 } as const;
export const BuffEnd = { once: 0, fixedTime: 1 } as const;
/**
 * What happens if the role already has the same buff. `refresh` restarts its time and adds a stack. `stack` adds a
 * stack with its own time. `single` ignores the new buff.
 */
export const BuffStacking = { refresh: 0, stack: 1, single: 2 } as const;

/** Role from whose stats those of a summoned unit are computed. */
export const StatSource = { summoner: 0, unit: 1 } as const;

export type OneOf<T> = T[keyof T];

/** Selects roles by a filter and an area. */
export interface SelectTargetData {
  /** Variable for the list of selected roles. */
  varName: string;
  /** Adds to the roles that are already in the list. */
  keepExistRole?: boolean;
  positionBaseVarName: string;
  offsetXY?: string[];
  /** Returns a `TargetFilter`. */
  targetFilterType: string;
  /** "1" includes houses. */
  game_targetFilterHouseType?: string;
  areaType: number;
  areaParam?: string[];
  /** Roles within this distance of the source are selected even if they are outside the area. */
  selfRoleRadius?: string;
  /** One expression per line. */
  excludeRoleList?: string;
  maxTargetCount?: string;
  // Sorting, if there are more roles than `maxTargetCount`.
  /** 1 sorts randomly. */
  sortType?: number;
  /** ID of a role property, despite the name. */
  sortPropName?: number | string;
  propLowFirst?: boolean;
  hpPercentLowFirst?: boolean;
  nearFirst?: boolean;
  /** The source attacks the selected role, if it is a single enemy. */
  forceChangeAtkTarget?: boolean;
}

/** Heals a role. */
export interface HealData {
  /** Returns the target, despite the name. */
  varName: string;
  /** Returns the amount. */
  expression: string;
  /** Returns an `AmountType`. */
  damageType: string;
  mustCrit?: boolean;
}
/** Damages a role. */
export interface DamageData extends HealData {
  /** Returns an `Element`. */
  realDamageType?: string;
  /** Returns the role that causes the damage, by default the script's own role. */
  damageSource?: string;
  mustHit?: boolean;
  /** Percentage points. */
  addHit?: number;
  addCrit?: number;
}

/** Fires one or more bullets. */
export interface BulletData {
  /** Role or position to aim at, by default the target of the source. */
  targetName?: string;
  /** Start of the bullet, by default the source. */
  bulletEmitter?: string;
  moveType: OneOf<typeof BulletMove>;
  moveParam?: string[];
  offsetXY?: string[];
  offsetDeep?: number;
  scale?: string[];
  effectType: OneOf<typeof SkillItemEffect>;
  /** Amount of the effect. */
  effectParam?: string;
  /** An `Element`. */
  realDamageType?: number;
  maxSpeed: string;
  shapeType?: OneOf<typeof BulletShape>;
  /** Radius of the circle, or width and height of the rectangle. */
  shapeParam?: string[];
  /** Radius, unless `shapeParam` sets the size. */
  burstRange?: string;
  /** Number of successive reflections. */
  reflectTimes?: string;
  /** Number of bullets that each reflection creates. */
  reflectCount?: string;
  /** Number of roles that the bullet passes through. A negative number means any. */
  throughTimes?: string;
  bulletCount: string;
  /** Degrees between two bullets. */
  splitAngle?: string;
  /** Duration in ms. */
  lifeTime?: string;
  /** Reflected bullets only have the remaining lifetime. */
  lifeTimeNotReset?: boolean;
  /** By default "0", which doesn't hit houses. */
  filterHouse?: string;
  /** Also passes through roles with the effect `blocksPiercing`. */
  irresistible?: boolean;
  loop?: boolean;
  avatarType?: string;
  avatarPath?: string;
  /** A name, or an expression that returns one. */
  animName?: string;
  // Tags of the procedures that run when the bullet is added, hits a role, is reflected, or ends.
  callAddedTag?: string;
  callEffectTag?: string;
  callOnReflectTag?: string;
  callOnDisposeTag?: string;
  callOnReflectOnWallTag?: string;
}

/** Adds a buff to a role. */
export interface BuffData {
  /** Returns the role itself, not its ID. */
  targetRoleId: string;
  defineId: string;
  /** Maximum number of stacks. */
  maxComposeNum: string;
  /** ID of a buff that the target must have. The new buff ends with it. */
  masterBuffId?: string;
  /** ID of one of the `effects`, which define the parameters. */
  effectType: number;
  effectParam?: object;
  triggerType: OneOf<typeof BuffTrigger>;
  triggerParam?: { deltTime?: string };
  endTriggerType: OneOf<typeof BuffEnd>;
  endTriggerParam?: { fixedTime?: string };
  composeType: OneOf<typeof BuffStacking>;
  isBad?: boolean;
  /** Only buffs with 0 can be dispelled by their effect. */
  dispelType?: number;
  /** 1 shows the animation in `viewParam` on the role. */
  viewType?: number;
  viewParam?: {
    avatarType: AvatarKind;
    avatarPath: string;
    animName: string;
    /** Animation that is repeated after `animName` has ended. */
    loopAnimName?: string;
    offsetXY?: number[];
    scale?: number[];
    /** 1: rotated once to the role's direction, 2: rotated with the role. */
    bindRoleDir?: 1 | 2;
    /** Despite its name, flips the animation horizontally together with the role. */
    fixedDir?: boolean;
    parentContainerLayer?: string;
  };
  /** ID of a group of buffs, which scripts can count, or end early with all their remaining effects. */
  buffTagType?: number;
  // Tags of the procedures that run when the buff is added, before each trigger, and when it ends.
  buffAddEffectTag?: string;
  buffBeforeTriggerTag?: string;
  buffEndEffectTag?: string;
}

/** Removes buffs from the role in `varName`, by ID or effect. */
export interface DispelData {
  varName: string;
  defineId?: string;
  isBad?: boolean;
  /** IDs of effects, such as "5, 11". */
  dispelEffectList?: string;
  /** Removes all effects except the listed ones. */
  revertDispel?: boolean;
}

/** Adds a snare: an area of the field that repeatedly affects the roles in it. */
export interface SnareData {
  /** Expression for the object or point at which the snare appears. */
  followSource: string;
  offsetXY?: string[];
  scale?: string[];
  offsetDeep?: number;
  /** Expression for the object or point to which the snare moves. */
  followTarget?: string;
  effectType: OneOf<typeof SkillItemEffect>;
  effectParam?: string;
  realDamageType?: number;
  triggerType: OneOf<typeof SnareTrigger>;
  triggerParam: string[];
  moveType: OneOf<typeof SnareMove>;
  moveParam?: string[];
  /** Tag of the node that selects the roles in the snare. */
  selectTargetTag: string;
  avatarType?: string;
  avatarPath?: string;
  animName?: string;
  callAddedTag?: string;
  callEffectTag?: string;
}

/** Moves the role in `varName`. The meaning of `moveParam` depends on `moveType`. */
export interface MoveData {
  varName: string;
  moveType: OneOf<typeof RoleMove>;
  moveParam: string[];
}

/** Loads an avatar, which is shown by a later action. */
export interface AddAvatarData {
  avatarPath: string;
  /** Variable for the new avatar. */
  varName: string;
}

/** Shows the avatar in `varName`. */
export interface ShowAvatarData {
  varName: string;
  /** Shows the avatar on the screen, on the field, or in another avatar. */
  parentContainerType?: 'globalUI' | 'sceneUI' | 'itemContainer';
  parentContainerLayer?: string;
  parentContainerVarName?: string;
  offsetXY?: string[];
  scale?: string[];
  /** Name of a variable, not an expression. */
  followSource?: string;
  /** Centres the avatar on the screen. */
  fullScreenEffect?: boolean;
  /** Cell of the screen's grid ("Gard") that the avatar stays in when the window is resized. */
  uiGardType?: number;
  /** Adds the avatar to the objects on the field, which are sorted by depth. */
  asSceneItem?: boolean;
  offsetDeep?: number;
}

/** Plays an animation of the role or avatar in `varName`. */
export interface PlayAnimData {
  varName: string;
  /** A name, not an expression. */
  animName: string;
  /** Duration in ms. */
  fadeInTime?: number;
  loop?: boolean;
  /** Returns to the animation "idle" at the end. */
  autoIdle?: boolean;
  disposeAfterAnim?: boolean;
}

/** Pauses the animation of the role or avatar in `varName`, or resumes it. */
export interface PauseAnimData {
  varName: string;
  /** False resumes the animation. */
  pauseAnim?: boolean;
}

/** Animates a property of the avatar in `varName`, such as its opacity. */
export interface TweenAnimData {
  varName: string;
  propName: AnimatedProp;
  fadeInTime: string;
  initValue?: string;
  finalValue: string;
}

/** Adds a role to the field, to try out a script. */
export interface TestRoleData {
  roleData: RoleInfoRecord;
  // Names of the variables for the new role and its avatar.
  varName?: string;
  avatarName?: string;
}

/** Data by type of the action in script files. */
export interface BattleActions {
  battle_selectTarget: SelectTargetData;
  battle_skillDirectDamage: DamageData;
  battle_skillDirectHeal: HealData;
  battle_addRoleBullet: BulletData;
  battle_addRoleBuff: BuffData;
  battle_dispelRoleBuff: DispelData;
  battle_addRoleSnare: SnareData;
  battle_roleMove: MoveData;
  /** Wait in ms. In basic attacks, it gets shorter with the role's attack speed. */
  battle_waitAnimTime: { expression: string; varName: string };

  // Named after the kinds of avatars: see `AvatarKind`.
  battle_addMcAvatar: AddAvatarData;
  battle_addSpnAvatar: AddAvatarData;
  battle_addFGuiAvatar: AddAvatarData;
  battle_addDbAvatar: AddAvatarData;
  battle_showAvatar: ShowAvatarData;
  battle_playAnim: PlayAnimData;
  battle_pauseAnim: PauseAnimData;
  battle_disposeAvatar: { varName: string };
  battle_avatarTweenAnim: TweenAnimData;
  battle_sceneShake: { effectType?: number };
  battle_playSkillSound: { soundPath: string; isStop?: boolean };
  /** Duration in ms. */
  battle_hideBattleUI: { deltTime: number };
  battle_addTestRole: TestRoleData;
}

type EventsWithPrefix<P extends string> = Extract<keyof BattleEvents, `${P}_${string}`>;
/** Events that scripts can listen to. `battleEvents.ts` explains the prefixes. */
export type ScriptEvent = EventsWithPrefix<
  'RE' | 'RDE' | 'SE' | 'BE' | 'IE' | 'BRLE' | 'BattleHeroEvent' | 'BG'
>;

/**
 * All actions, including those of the script language: waits, branches, loops, variables, listeners and procedures.
 */
export interface ScriptActions extends BattleActions, FlowActions {
  addListener: { eventName: ScriptEvent; expression?: string };
}
