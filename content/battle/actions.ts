// Building blocks of skill scripts: targets, damage, effects, buffs, movement, projectiles and area effects.

import {
  AmountType,
  type BuffData,
  BuffEnd,
  BuffStacking,
  BuffTrigger,
  type BulletData,
  BulletMove,
  Element,
  RoleMove,
  type SelectTargetData,
  type ShowAvatarData,
  SkillItemEffect,
  type SnareData,
  SnareMove,
  SnareTrigger,
  TargetFilter,
} from '../../src/battle/define/actions';
import { type EffectName, type EffectParams, effects } from '../../src/battle/define/effects';
import { ColliderType } from '../../src/battle/define/geometry/colliders';
import { animationsWithSound, FIELD_SHAKE_TYPE } from '../../src/battle/define/viewRequests';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';
import { Attr } from '../../src/data/props';
import { SKILL_GROWTH_PER_LEVEL } from '../../src/data/skillData';
import type { BattleSound } from '../sounds/effects';
import {
  createAction,
  evaluate,
  forEachIn,
  ifTrue,
  noop,
  pause,
  type ScriptBuilder,
  type Step,
  sequence,
} from './script';

/** Script variable with the role that uses the skill. */
export const self = '_sourceRole_';
/**
 * Arguments of `util.getRoleShareVar` for the battle time at which the role's current animation ends. All skills of a
 * role share it, so that they don't overlap.
 */
export const BUSY_UNTIL_VAR = `${self},"busy"`;
/**
 * Script variable with the role's target. `storeTarget` sets it when the animation starts, so that the hit lands
 * on the same target.
 */
export const target = 'target';
export const storeTarget = evaluate(`${target}=util.getRoleById(util.getLockTargetId(${self}))`);

/** Number, or an expression of the script language. */
type NumberExpression = number | string;
const toText = (value: NumberExpression): string => String(value);
const optionalText = (value: NumberExpression | undefined): string | undefined =>
  value === undefined ? undefined : String(value);

/** Script expression: 2 for the ultimate skill of a hero that has awakened in this battle, else 1. */
const skillTier = '_skillInfo_.skillInfo.skillAwaken';
/**
 * Returns the expression for parameter `i`, which grows with the skill's level. Cards can change the
 * parameter.
 */
export const paramScaledByLevel = (i = 0): string =>
  `_skillParam_[${i}]*(1+${SKILL_GROWTH_PER_LEVEL}*(_skillLevel_-1))`;
/** Skill bonus per level that a hero gains during the battle, as a fraction. */
export const HERO_LEVEL_BONUS = 0.5;
/** Returns `paramScaledByLevel` with the hero's level bonus, and multiplied by 1.5 for awakened heroes. */
export const power = (i = 0): string =>
  `${paramScaledByLevel(i)}*(${1 - HERO_LEVEL_BONUS}+${HERO_LEVEL_BONUS}*_sourceRoleInfo_.battleLevel)*(0.5+0.5*${skillTier})`;
/** Returns the unscaled parameter, for counts and durations. */
export const param = (i: number): string => `_skillParam_[${i}]`;

export type ElementName = keyof typeof Element;

// ---- targets

export interface TargetSelector {
  filter: keyof typeof TargetFilter;
  /** Centre of the area, by default the role that uses the skill. */
  center?: string;
  /** Radius of a circle. */
  radius?: number | string;
  /** Rectangle in front of the role. */
  rectAhead?: { length: number; width: number };
  /** Sector in front of the role. */
  coneAhead?: { radius: number; degrees: number };
  /** Maximum number of targets. */
  limit?: NumberExpression;
  /** Targets to select first if there are more than `limit`. */
  prefer?: 'nearest' | 'farthest' | 'lowestHealth' | 'highestAttack' | 'random';
  includesHouses?: boolean;
  /** Excluded roles. */
  excluded?: string;
}

type TargetOptions = Omit<TargetSelector, 'filter'>;
/** Selects enemies, by default on the whole battlefield. */
export const enemies = (options: TargetOptions = {}): TargetSelector => ({
  filter: 'enemies',
  includesHouses: true,
  ...options,
});
/** Selects the role itself and its allies. */
export const allies = (options: TargetOptions = {}): TargetSelector => ({
  filter: 'alliesAndSelf',
  ...options,
});
/** Selects only the role itself. */
export const onlySelf = allies({ radius: 0 });
export const house = (): TargetSelector => ({ filter: 'ownHouse' });

/** Converts the area of a selector. Without one, it selects on the whole field. */
function toAreaData({
  radius,
  rectAhead,
  coneAhead,
}: TargetSelector): Pick<SelectTargetData, 'areaType' | 'areaParam'> {
  if (radius !== undefined) return { areaType: ColliderType.circle, areaParam: [toText(radius)] };
  if (rectAhead)
    return { areaType: ColliderType.rect, areaParam: [rectAhead.length, rectAhead.width].map(toText) };
  if (coneAhead)
    return { areaType: ColliderType.sector, areaParam: [coneAhead.radius, coneAhead.degrees].map(toText) };
  return { areaType: ColliderType.wholeField };
}

/** Converts a selector to the data of its node. The targets are stored in the script variable `varName`. */
function toTargetData(selector: TargetSelector, varName: string): SelectTargetData {
  const { filter, center = self, limit, prefer = 'nearest', includesHouses, excluded } = selector;
  return {
    varName,
    positionBaseVarName: center,
    targetFilterType: toText(TargetFilter[filter]),
    ...toAreaData(selector),
    game_targetFilterHouseType: includesHouses ? '1' : undefined,
    excludeRoleList: excluded,
    maxTargetCount: optionalText(limit),
    sortType: prefer === 'random' ? 1 : undefined,
    nearFirst: prefer === 'farthest' ? false : undefined,
    hpPercentLowFirst: prefer === 'lowestHealth' ? true : undefined,
    ...(prefer === 'highestAttack' && { sortPropName: Attr.atk, propLowFirst: false }),
  };
}

/** Stores the selected targets in the script variable `list`. */
export const selectTargets = (selector: TargetSelector, list: string): Step =>
  createAction('battle_selectTarget', toTargetData(selector, list));

/** Runs `body` for all selected targets at the same time. */
export const forEachTarget =
  (selector: TargetSelector, body: (target: string) => Step): Step =>
  (nextNodes, builder) => {
    const list = builder.uniqueName('selected');
    if (selector.prefer) builder.sortedTargetLists.add(list);
    return sequence(selectTargets(selector, list), forEachIn(list, body))(nextNodes, builder);
  };

/** Makes the first match the role's target. Keeps the current target if there is no match. */
export const retarget = (selector: TargetSelector): Step =>
  sequence(
    selectTargets({ ...selector, limit: 1 }, 'nextTarget'),
    evaluate(`${target}=nextTarget[0]||${target}`),
  );

/** Adds a selection that other nodes run by its tag. Returns the tag. */
export function addTargetSelection(
  builder: ScriptBuilder,
  selector: TargetSelector,
  tag = builder.uniqueName('selection'),
): string {
  builder.addProcedure(
    `${tag}_`,
    createAction('battle_selectTarget', toTargetData(selector, builder.uniqueName('selected')), tag),
  );
  return tag;
}

// ---- damage and healing

interface HitOptions {
  element?: ElementName;
  /** Additional chance of a critical hit, in percentage points. */
  critBonus?: number;
  /** Can't be dodged. */
  isUndodgeable?: boolean;
  /** Attribute that the percentage refers to, by default the attack. */
  percentOf?: keyof typeof AmountType;
  /** Effect shown at the point of impact, once for all targets. An empty string means none. */
  visibleEffect?: string;
}
/** Maximum scale of an effect that is shown once for several targets. */
const MAX_IMPACT_SCALE = 1.8;
/** Effect at the point of impact by element. */
const HIT_EFFECTS: Record<ElementName, string> = {
  none: 'hit',
  ice: 'ice',
  fire: 'fire',
  lightning: 'lightning',
};

/** Damages a role by a percentage of the attacker's attack. */
export const hit = (
  role: string,
  percent: NumberExpression,
  {
    element = 'none',
    critBonus,
    isUndodgeable,
    percentOf = 'attack',
    visibleEffect = HIT_EFFECTS[element],
  }: HitOptions = {},
): Step =>
  sequence(
    createAction('battle_skillDirectDamage', {
      varName: role,
      expression: toText(percent),
      damageType: toText(AmountType[percentOf]),
      realDamageType: toText(Element[element]),
      addCrit: critBonus,
      mustHit: isUndodgeable,
    }),
    visibleEffect ? showImpact(visibleEffect, role) : noop,
  );
/**
 * Shows the effect of a hit. For several targets it is shown once, at the role's own target, and its size
 * grows with their number. If `prefer` selected the targets, it is shown at the first of them.
 */
const showImpact =
  (animName: string, role: string): Step =>
  (nextNodes, builder) => {
    const { list, index } = builder.loopVariables.get(role) ?? {};
    if (!list) return showEffect(animName, role)(nextNodes, builder);
    const size = `Math.min(${MAX_IMPACT_SCALE},0.9+${list}.length/10)`;
    const center = builder.sortedTargetLists.has(list) ? role : `${target}||${role}`;
    return ifTrue(`${index}==0`, showEffect(animName, center, size))(nextNodes, builder);
  };

/** Heals a role by a percentage of the healer's attack. */
export const heal = (
  role: string,
  percent: NumberExpression,
  percentOf: keyof typeof AmountType = 'attack',
): Step =>
  sequence(
    createAction('battle_skillDirectHeal', {
      varName: role,
      expression: toText(percent),
      damageType: toText(AmountType[percentOf]),
    }),
    showEffect('heal', role),
  );

// ---- visual effects and sounds

// Files with the animated effects of `content/effects`.
const HIT_EFFECTS_FILE = 'res/battle/role/effect/hit/hit.json';
const BULLETS_FILE = 'res/battle/role/effect/bullet/bullet.json';
const TACTIC_EFFECTS_FILE = 'res/battle/role/effect/tactics/tactics.json';
const AREA_EFFECTS_FILE = 'res/battle/role/effect/snare/snare.json';
const BUFF_EFFECTS_FILE = 'res/battle/common/buff/buff.json';

/** Plays an animation of the role once. */
export const play = (animName: string): Step =>
  createAction('battle_playAnim', { varName: self, animName, loop: false, autoIdle: true });

/** Plays `sound`, or by default the sound of the animation. Call it at the time of the hit. */
export const playSoundOf = (anim: string, sound?: BattleSound): Step =>
  sound || animationsWithSound.includes(anim)
    ? createAction('battle_playSkillSound', { soundPath: `res/sound/${sound ?? anim}.mp3` })
    : noop;

/**
 * Script variable for an effect while `show` sets it up. All effects share it, because the setup takes no
 * time.
 */
const VIEW_VAR = 'view';
/** Plays an effect once, then removes it. */
const show = (avatarPath: string, animName: string, options: Omit<ShowAvatarData, 'varName'>): Step =>
  sequence(
    createAction('battle_addSpnAvatar', { avatarPath, varName: VIEW_VAR }),
    createAction('battle_showAvatar', { varName: VIEW_VAR, ...options }),
    createAction('battle_playAnim', { varName: VIEW_VAR, animName, disposeAfterAnim: true }),
  );
const attachToRole = (role: string): Omit<ShowAvatarData, 'varName'> => ({
  parentContainerType: 'itemContainer',
  parentContainerLayer: 'layer_aboveRole',
  parentContainerVarName: role,
});
/** Shows a short effect on a role. */
export const showEffect = (animName: string, role: string, size = '1'): Step =>
  show(HIT_EFFECTS_FILE, animName, { ...attachToRole(role), scale: [size, size] });
/** Shows a thrust of the role's weapon in its viewing direction. The drawing is 100 px long. */
export const showThrust = (length: number): Step =>
  show(HIT_EFFECTS_FILE, 'thrust', {
    ...attachToRole(self),
    followSource: self,
    scale: [toText(length / 100), '1'],
  });
/** Shows an effect on the ground around a role. It is drawn for a radius of 100 px. */
export const showGroundEffect = (
  animName: 'whirl' | 'slam' | 'fireWave' | 'iceWave' | 'thunderWave',
  role: string,
  radius: number,
): Step =>
  show(TACTIC_EFFECTS_FILE, animName, {
    ...attachToRole(role),
    parentContainerLayer: 'layer_belowRole',
    scale: [toText(radius / 100), toText(radius / 100)],
  });
/** Position of effects for the whole battlefield in px, slightly above its centre. */
const FIELD_CENTER = ['293', '430'];
/** Shows the effect of a tactic, at a position or over the whole battlefield. */
export const showTacticEffect = (animName: string, position?: string): Step =>
  show(TACTIC_EFFECTS_FILE, animName, {
    parentContainerType: 'sceneUI',
    parentContainerLayer: 'role_aboveBattleArea',
    ...(position ? { parentContainerVarName: position } : { offsetXY: FIELD_CENTER }),
  });

/** Shakes the battlefield. */
export const shake = createAction('battle_sceneShake', { effectType: FIELD_SHAKE_TYPE });
/** Shakes the whole screen with its buttons and cards. Only for the rarest skills. */
export const shakeScreen = createAction('battle_sceneShake', {});

// ---- buffs

interface BuffOptions {
  /** Duration in ms. */
  ms: NumberExpression;
  /** True for debuffs. */
  isDebuff?: boolean;
  /** Maximum number of buffs that add up. */
  stacks?: number;
  /** Effect shown while the buff lasts. */
  visibleEffect?: string;
  /** Time in ms between two effects, for buffs that repeat it. */
  interval?: number;
  /** Group for functions that count or remove buffs. */
  tag?: number;
  /** By default, each buff gets its own ID. */
  id?: string;
}
/** Duration for permanent buffs: one hour, longer than any battle. */
export const WHOLE_BATTLE = { ms: 3600000 };
const addBuff = <E extends EffectName>(
  role: string,
  effect: E,
  effectParam: EffectParams<E>,
  { ms, isDebuff = false, stacks = 1, visibleEffect, interval, tag, id }: BuffOptions,
): Step =>
  createAction(
    'battle_addRoleBuff',
    (builder): BuffData => ({
      targetRoleId: role,
      defineId: id ?? `util.skillBuffId(${builder.createBuffNumber()})`,
      maxComposeNum: toText(stacks),
      effectType: effects[effect].id,
      effectParam,
      triggerType: interval ? BuffTrigger.interval : BuffTrigger.immediately,
      triggerParam: { deltTime: optionalText(interval) },
      endTriggerType: BuffEnd.fixedTime,
      endTriggerParam: { fixedTime: toText(ms) },
      composeType: BuffStacking.refresh,
      isBad: isDebuff,
      buffTagType: tag,
      ...(visibleEffect && { viewType: 1, viewParam: buffEffect(visibleEffect) }),
    }),
  );
/** Clip for burning roles, the only one in `BUFF_EFFECTS_FILE`. The pinyin name means "losing blood". */
const BURN_CLIP = 'diaoxue';
/** Converts the name of an effect to the view of a buff. */
const buffEffect = (animName: string): BuffData['viewParam'] => ({
  avatarType: 'spn',
  avatarPath: animName === BURN_CLIP ? BUFF_EFFECTS_FILE : HIT_EFFECTS_FILE,
  animName,
  loopAnimName: animName,
  scale: [1, 1],
});

type Prop = keyof typeof Attr;
/** `propParamType` "a" changes the attribute by basis points of its value, "b" adds a fixed amount. */
const changeAttribute = (
  role: string,
  prop: Prop,
  propParamType: 'a' | 'b',
  propParamValue: string,
  options: BuffOptions,
): Step => addBuff(role, 'prop', { propType: Attr[prop], propParamType, propParamValue }, options);
/** Changes an attribute by a percentage of its value: 20 means +20 %. Scripts use basis points. */
export const changeAttributeByPercent = (
  role: string,
  prop: Prop,
  percent: NumberExpression,
  options: BuffOptions,
): Step => changeAttribute(role, prop, 'a', `(${percent})*100`, options);
/** Adds percentage points, for attributes that start at 0, such as chances and damage reduction. */
export const addPercentagePoints = (
  role: string,
  prop: Prop,
  points: NumberExpression,
  options: BuffOptions,
): Step => changeAttribute(role, prop, 'b', `(${points})*100`, options);
/** Adds a shield that blocks hits, regardless of their damage. Replaces the previous shield. */
export const addShield =
  (role: string, { hits, ms }: { hits: NumberExpression; ms: NumberExpression }): Step =>
  (nextNodes, builder) => {
    const id = `util.skillBuffId(${builder.createBuffNumber()})`;
    const shield = changeAttribute(role, 'shield', 'b', toText(hits), { ms, visibleEffect: 'shield', id });
    return sequence(evaluate(`util.removeRoleBuff(${role},${id})`), shield)(nextNodes, builder);
  };

export const slow = (role: string, { percent, ms }: { percent: number; ms: NumberExpression }): Step =>
  changeAttributeByPercent(role, 'moveSpeed', -percent, { ms, isDebuff: true, visibleEffect: 'slow' });
export const stun = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'stun', {}, { ms, isDebuff: true, visibleEffect: 'stun' });
export const freeze = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'frost', {}, { ms, isDebuff: true, visibleEffect: 'frozen' });
export const silence = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'silence', {}, { ms, isDebuff: true, visibleEffect: 'silence' });
export const taunt = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'taunt', { sneerTargetRoleId: self }, { ms, isDebuff: true, visibleEffect: 'taunt' });
export const invincible = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'invincible', {}, { ms, visibleEffect: 'invincible' });
/** Makes a role immune to stuns and other effects that stop it. */
export const immuneToControl = (role: string, ms: NumberExpression): Step =>
  addBuff(role, 'controlImmunity', {}, { ms });

const damageOverTime =
  (effect: 'damage' | 'bleed' | 'burn', element: number, visibleEffect?: string) =>
  (
    role: string,
    { percent, ms, stacks = 1 }: { percent: NumberExpression; ms: NumberExpression; stacks?: number },
  ): Step =>
    addBuff(
      role,
      effect,
      { causeDamageType: AmountType.attack, causeRealDamageType: element, causeDamageValue: toText(percent) },
      { ms, isDebuff: true, stacks, visibleEffect, interval: 500 },
    );
// Damage every 500 ms, in percent of the attacker's attack.
export const burn = damageOverTime('burn', Element.fire, BURN_CLIP);
export const bleed = damageOverTime('bleed', Element.none, 'bleed');
export const poison = damageOverTime('damage', Element.none, 'poison');
export const shock = damageOverTime('damage', Element.lightning);
/** Heals every 500 ms, in percent of the caster's attack. */
export const healOverTime = (
  role: string,
  {
    percent,
    ms,
    visibleEffect = 'healOverTime',
  }: { percent: NumberExpression; ms: NumberExpression; visibleEffect?: string },
): Step =>
  addBuff(
    role,
    'heal',
    { causeDamageType: AmountType.attack, causeDamageValue: toText(percent) },
    { ms, interval: 500, visibleEffect },
  );

// ---- movement

/** Moves a role. Negative speeds move it away from the target. */
const move = (varName: string, kind: keyof typeof RoleMove, ...moveParam: NumberExpression[]): Step =>
  createAction('battle_roleMove', { varName, moveType: RoleMove[kind], moveParam: moveParam.map(toText) });

/** Pushes a target away from the role. */
export const push = (role: string, distance: number, speed = 320): Step =>
  move(role, 'towardsTarget', self, -speed, distance);
/** Moves the role away from a target. */
export const retreatFrom = (role: string, distance: number, speed = 340): Step =>
  move(self, 'towardsTarget', role, -speed, distance);
/**
 * Keeps the role in place for `ms`, even if it is pushed: it makes a move that takes this long and covers
 * almost no distance.
 */
export const holdPosition = (ms: number): Step => move(self, 'fixedDirection', 0, 0.001, ms / 1_000_000);
/** Distance in px at which roles stop in front of their target. */
const MELEE_DISTANCE = 50;
/**
 * Runs to a target, or `overshoot` px further, but never through a house. The next steps start after the arrival. In
 * the script, `distance` is that to the target, and `overshoot` the distance that the role runs past it.
 */
export const dashTo = (role: string, { overshoot = 0, speed = 460 } = {}): Step => {
  const runThrough = overshoot > 0 ? `(!${role}.getInfo().isHouse)*${overshoot}||` : '';
  const duration = `(distance+overshoot)*${1000 / speed}`;
  return sequence(
    evaluate(
      `distance=util.ptDistance(${self},${role});overshoot=${runThrough}-Math.min(${MELEE_DISTANCE},distance)`,
    ),
    // Adds the duration to the time at which the animation would end without the dash.
    evaluate(`util.changeRoleShareVar(${BUSY_UNTIL_VAR},${duration})`),
    move(self, 'dashToTarget', role, 'overshoot', 0, speed),
    pause(duration),
  );
};

// ---- projectiles

/** Effect at the point of impact for each kind of projectile. */
const IMPACT_EFFECTS = {
  arrow: '',
  fireArrow: 'fire',
  iceArrow: 'ice',
  poisonArrow: '',
  fire: 'fire',
  ice: 'ice',
  nature: 'nature',
  shadow: 'shadow',
  thunder: 'lightning',
  blade: 'hit',
  lance: 'hit',
  bolt: 'lightning',
  stone: 'hit',
  nut: 'hit',
  star: 'hit',
} as const;

export interface ProjectileOptions {
  /** Drawing of the projectile. It also defines the effect at the point of impact. */
  kind: keyof typeof IMPACT_EFFECTS;
  /** Damage to each target, in percent of the attack. */
  damage?: NumberExpression;
  element?: ElementName;
  speed?: number;
  target?: string;
  /**
   * Number of enemies that a straight shot passes through, or -1 for any number. Without this, a single shot follows
   * its target.
   */
  pierceCount?: number;
  /** Number of projectiles. */
  count?: NumberExpression;
  /** Angle in degrees between two projectiles. */
  spread?: number;
  radius?: number;
  /** Maximum distance of a straight shot. */
  maxDistance?: number;
  /** Flight time of a projectile that flies in an arc. It takes effect where it lands. */
  arcDurationMs?: number;
  /** Falls from the sky, and only takes effect where it lands. */
  fallsFromSky?: boolean;
  scale?: number;
  /** Number of jumps to other targets. Each target is hit only once. */
  bounceCount?: number;
  onHit?: (target: string) => Step;
  /** Runs where the flight ends. */
  onFlightEnd?: (impactPoint: string) => Step;
}

type Flight = Pick<BulletData, 'moveType' | 'moveParam'>;
/** Returns how a projectile flies. By default, it follows its target. */
function toFlight(fallsFromSky?: boolean, arcDurationMs?: number, isStraight?: boolean): Flight {
  // Falls from the top left, at an angle of 20°.
  if (fallsFromSky) return { moveType: BulletMove.fallFromSky, moveParam: ['20'] };
  // Height of the arc, and its duration.
  if (arcDurationMs) return { moveType: BulletMove.curve, moveParam: ['70', toText(arcDurationMs)] };
  // Ends at the edge of the field.
  if (isStraight) return { moveType: BulletMove.straight, moveParam: ['1'] };
  return { moveType: BulletMove.homing, moveParam: [] };
}

/** Data of the projectile that a bounce is about to create. */
const NEW_BULLET = '_newBulletData_.baseInfo';
/**
 * Runs for each projectile that a bounce creates, and only keeps the first one whose target hasn't been hit yet.
 * `hitRoles` contains the IDs of all roles that were hit. Each hit resets `hasBounced`.
 */
const keepFirstBounce = sequence(
  evaluate(
    `${NEW_BULLET}.isInvalid=hasBounced||hitRoles[${NEW_BULLET}.atkTargetId];hasBounced=hasBounced||!${NEW_BULLET}.isInvalid`,
  ),
  evaluate(`${NEW_BULLET}.triggeredMap=hitRoles`),
);

/** Shoots projectiles at a target, or in the role's viewing direction. */
export const shoot = ({
  kind,
  damage,
  element = 'none',
  fallsFromSky,
  speed = fallsFromSky ? 1000 : 460,
  target,
  pierceCount,
  count = 1,
  spread = 0,
  radius = 6,
  maxDistance,
  arcDurationMs,
  scale = 1,
  bounceCount,
  onHit,
  onFlightEnd,
}: ProjectileOptions): Step => {
  const isStraight = pierceCount !== undefined || Number(count) !== 1;
  const impactEffect = IMPACT_EFFECTS[kind];
  const createImpact = (hitRole: string): Step =>
    sequence(
      impactEffect ? showEffect(impactEffect, hitRole) : noop,
      onHit?.(hitRole) ?? noop,
      bounceCount ? evaluate(`hitRoles[${hitRole}.getInfo().id]=1;hasBounced=0`) : noop,
    );
  const hasImpact = Boolean(impactEffect || onHit || bounceCount);
  const addBullet = createAction(
    'battle_addRoleBullet',
    (builder): BulletData => ({
      targetName: target,
      ...toFlight(fallsFromSky, arcDurationMs, isStraight),
      effectType: damage === undefined ? SkillItemEffect.none : SkillItemEffect.damage,
      effectParam: toText(damage ?? 0),
      realDamageType: Element[element],
      maxSpeed: toText(speed),
      shapeType: 0,
      shapeParam: [toText(radius)],
      throughTimes: optionalText(pierceCount),
      reflectTimes: optionalText(bounceCount),
      // Each bounce creates bullets towards this many of the nearest targets. `keepFirstBounce` removes all but one.
      reflectCount: optionalText(bounceCount),
      bulletCount: toText(count),
      splitAngle: toText(spread),
      lifeTime: isStraight && maxDistance ? toText(Math.round((maxDistance / speed) * 1000)) : undefined,
      filterHouse: '1',
      scale: [toText(scale), toText(scale)],
      avatarType: 'spn',
      avatarPath: BULLETS_FILE,
      animName: kind,
      callEffectTag: hasImpact
        ? builder.addProcedure(builder.uniqueName('impact'), createImpact('_bulletEffectTarget_'))
        : undefined,
      callOnReflectTag: bounceCount
        ? builder.addProcedure(builder.uniqueName('bounce'), keepFirstBounce)
        : undefined,
      callOnDisposeTag:
        onFlightEnd && builder.addProcedure(builder.uniqueName('flightEnd'), onFlightEnd('_sourceBullet_')),
    }),
  );
  if (!bounceCount) return addBullet;
  return sequence(
    createAction('defineVar', { varName: 'hitRoles', initJson: '{}' }),
    evaluate('hasBounced=0'),
    addBullet,
  );
};

// ---- area effects

/** Script variable with the roles that are currently inside the area. */
export const targetsInArea = '_snareAffectTargetList_';

/** The area either damages enemies or heals allies, in percent of the attack, or only runs `onTick`. */
type AreaAmount =
  | { damage?: NumberExpression; element?: ElementName; heal?: never }
  | { heal: NumberExpression; damage?: never; element?: never };

type AreaEffect = AreaAmount & {
  kind?: 'fire' | 'ice' | 'poison' | 'arrows' | 'fireArrows';
  center: string;
  radius: number;
  /** Total duration, including `delayMs`. */
  durationMs: number;
  /** Delay before the first effect. */
  delayMs?: number;
  /** Time between two effects. */
  intervalMs?: number;
  onTick?: (target: string) => Step;
};

/** Effects that fall from the sky, and are drawn above all roles. All others are drawn on the ground. */
const FALLING_EFFECTS: AreaEffect['kind'][] = ['arrows', 'fireArrows'];
/** Larger than the depth of any role. */
const AIR_DEPTH = 11_000;

function getAreaEffectType({
  heal,
  damage,
}: {
  heal?: NumberExpression;
  damage?: NumberExpression;
}): SnareData['effectType'] {
  if (heal !== undefined) return SkillItemEffect.heal;
  if (damage !== undefined) return SkillItemEffect.damage;
  // The area only runs `onTick`.
  return SkillItemEffect.none;
}

/** Creates an area that damages enemies or heals allies inside it for a while. The battle rules call it a snare. */
export const areaEffect = ({
  kind,
  center,
  radius,
  durationMs,
  delayMs = 100,
  intervalMs = 500,
  damage,
  element = 'none',
  heal,
  onTick,
}: AreaEffect): Step => {
  // Area effects are drawn for a radius of 50 px.
  const scale = toText(radius / 50);
  return createAction(
    'battle_addRoleSnare',
    (builder): SnareData => ({
      followSource: center,
      effectType: getAreaEffectType({ heal, damage }),
      effectParam: toText(heal ?? damage ?? 0),
      realDamageType: Element[element],
      triggerType: SnareTrigger.interval,
      triggerParam: [delayMs, intervalMs, durationMs].map(toText),
      moveType: SnareMove.stay,
      scale: [scale, scale],
      offsetDeep: FALLING_EFFECTS.includes(kind) ? AIR_DEPTH : undefined,
      selectTargetTag: addTargetSelection(
        builder,
        heal === undefined ? enemies({ radius }) : allies({ radius }),
      ),
      avatarType: 'spn',
      avatarPath: kind && AREA_EFFECTS_FILE,
      animName: kind,
      callEffectTag:
        onTick && builder.addProcedure(builder.uniqueName('zoneTick'), forEachIn(targetsInArea, onTick)),
    }),
  );
};

/** Returns the expression for a coordinate next to the role, but inside the battlefield. */
const offsetWithinField = (axis: 'x' | 'y', offset: number, max: number): string =>
  `Math.max(0,Math.min(${max},_sourceRoleInfo_.getPosition().${axis}+(${offset})))`;
interface SummonOptions {
  /** Health and attack, in percent of the role's own. */
  percent: number;
  /** Offset from the role. */
  dx: number;
  dy: number;
}
/** Summons a unit next to the role. */
export const summon = (unitId: number, { percent, dx, dy }: SummonOptions): Step =>
  evaluate(
    `util.addExtraRole(${self},${unitId},${percent},${offsetWithinField('x', dx, FIELD_WIDTH)},${offsetWithinField('y', dy, FIELD_HEIGHT)})`,
  );
