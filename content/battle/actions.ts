// The words that skills are written in: whom, what happens to them, what flies, what stays on the ground.

import {
  BuffCompose,
  type BuffData,
  BuffEnd,
  BuffTrigger,
  type BulletData,
  BulletMove,
  Element,
  ItemEffect,
  Measure,
  RoleMove,
  type SelectTargetData,
  type ShowData,
  type SnareData,
  SnareMove,
  SnareTrigger,
  TargetFilter,
} from '../../src/battle/define/actions';
import { type EffectName, type EffectParams, effects } from '../../src/battle/define/effects';
import { ColliderType } from '../../src/battle/define/geometry/colliders';
import { animationsWithSound, FIELD_SHAKE_TYPE } from '../../src/battle/define/viewRequests';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';
import { SKILL_GROWTH_PER_LEVEL } from '../../src/data/levelData';
import { Attr } from '../../src/data/props';
import { act, chain, each, noop, pause, run, type ScriptDraft, type Step, when } from './script';

export const self = '_sourceRole_';
/** Arguments that name a variable of the fighter: until when it is in the middle of a skill. */
export const BUSY_UNTIL_VAR = `${self},"busy"`;
/**
 * The variable with the fighter's target. `takeAim` sets it when the movement starts, so that the blow lands on the
 * same one.
 */
export const aim = 'aim';
export const takeAim = run(`${aim}=util.getRoleById(util.getLockTargetId(${self}))`);

type Amount = number | string;
const text = (value: Amount): string => String(value);
const optional = (value: Amount | undefined): string | undefined =>
  value === undefined ? undefined : String(value);

/** 1, or 2 for the big skill of a hero that has awakened in this battle. */
export const awakening = '_skillInfo_.skillInfo.skillAwaken';
/**
 * Number `i` of the skill's parameters, which the table shows and cards change; each level of the skill adds a fifth.
 */
export const scaledParam = (i = 0): string =>
  `_skillParam_[${i}]*(1+${SKILL_GROWTH_PER_LEVEL}*(_skillLevel_-1))`;
/** How much stronger each level that the hero reaches in this battle makes its skills. */
export const HERO_LEVEL_BONUS = 0.08;
/** `scaledParam`, raised by the hero's level in this battle, and by half once the hero has awakened. */
export const power = (i = 0): string =>
  `${scaledParam(i)}*(${1 - HERO_LEVEL_BONUS}+${HERO_LEVEL_BONUS}*_sourceRoleInfo_.battleLevel)*(0.5+0.5*${awakening})`;
/** The plain parameter: for counts and times. */
export const param = (i: number): string => `_skillParam_[${i}]`;

export type ElementName = keyof typeof Element;

// ---- whom

export interface TargetChoice {
  rule: keyof typeof TargetFilter;
  /** Middle of the area, the fighter itself by default. */
  at?: string;
  /** Radius around the middle. */
  around?: number | string;
  /** Length and breadth before the fighter. */
  ahead?: [number, number];
  /** Radius and opening in degrees before the fighter. */
  cone?: [number, number];
  most?: Amount;
  prefer?: 'near' | 'far' | 'hurt' | 'random' | 'strong';
  houses?: boolean;
  /** Roles that are left out. */
  except?: string;
}

type TargetOptions = Omit<TargetChoice, 'rule'>;
export const enemies = (where: TargetOptions = {}): TargetChoice => ({
  rule: 'enemies',
  houses: true,
  ...where,
});
/** The fighter and its own side. */
export const allies = (where: TargetOptions = {}): TargetChoice => ({ rule: 'friendsAndSelf', ...where });
export const house = (): TargetChoice => ({ rule: 'ownHouse' });

function selection(choice: TargetChoice, varName: string): SelectTargetData {
  const { rule, at = self, around, ahead, cone, most, prefer = 'near', houses, except } = choice;
  const [areaType, areaParam] =
    around !== undefined
      ? [ColliderType.circle, [text(around)]]
      : ahead
        ? [ColliderType.rect, ahead.map(text)]
        : cone
          ? [ColliderType.sector, cone.map(text)]
          : [ColliderType.map, undefined];
  return {
    varName,
    positionBaseVarName: at,
    targetFilterType: text(TargetFilter[rule]),
    areaType,
    areaParam,
    game_targetFilterHouseType: houses ? '1' : undefined,
    excludeRoleList: except,
    maxTargetCount: optional(most),
    sortType: prefer === 'random' ? 1 : undefined,
    nearFirst: prefer === 'far' ? false : undefined,
    hpPercentLowFirst: prefer === 'hurt' ? true : undefined,
    ...(prefer === 'strong' && { sortPropName: Attr.atk, propLowFirst: false }),
  };
}

/** Keeps the chosen in a list, for what comes later. */
export const selectTargets = (choice: TargetChoice, list: string): Step =>
  act('battle_selectTarget', selection(choice, list));

/** Does something to each of the chosen, at once. */
export const forEachTarget =
  (choice: TargetChoice, body: (one: string) => Step): Step =>
  (rest, draft) => {
    const list = draft.name('chosen');
    if (choice.prefer) draft.preferred.add(list);
    return chain(selectTargets(choice, list), each(list, body))(rest, draft);
  };

/** From here on the fighter goes for the first one of the chosen, if there is any. */
export const aimAt = (choice: TargetChoice): Step =>
  chain(selectTargets({ ...choice, most: 1 }, 'first'), run(`${aim}=first[0]||${aim}`));

/** A selection that others ask for by its tag. It never runs by itself. */
export function selectionTag(draft: ScriptDraft, choice: TargetChoice, tag = draft.name('area')): string {
  draft.procedure(`${tag}_`, act('battle_selectTarget', selection(choice, draft.name('chosen')), tag));
  return tag;
}

// ---- blows and cures

interface HitOptions {
  element?: ElementName;
  /** Percent points by which a critical hit is more likely. */
  crit?: number;
  sure?: boolean;
  /** What the damage is a percentage of: the fighter's attack by default. */
  of?: keyof typeof Measure;
  /** The effect that is seen where the blow lands, once for all whom it strikes. An empty text for none. */
  seen?: string;
}
const MAX_IMPACT_SCALE = 1.8;
const HIT_EFFECTS: Record<ElementName, string> = {
  none: 'hit',
  ice: 'ice',
  fire: 'fire',
  thunder: 'lightning',
};

export const hit = (
  who: string,
  percent: Amount,
  { element = 'none', crit, sure, of = 'attack', seen = HIT_EFFECTS[element] }: HitOptions = {},
): Step =>
  chain(
    act('battle_skillDirectDamage', {
      varName: who,
      expression: text(percent),
      damageType: text(Measure[of]),
      realDamageType: text(Element[element]),
      addCrit: crit,
      mustHit: sure,
    }),
    seen ? showImpact(seen, who) : noop,
  );
/**
 * Shows where a blow lands. One on many is drawn only once, at the fighter's target, and larger the more it strikes:
 * the struck flash by themselves. If `prefer` has picked them, it is drawn on the first of them.
 */
const showImpact =
  (seen: string, who: string): Step =>
  (rest, draft) => {
    const { list, at } = draft.loopVariables.get(who) ?? {};
    if (!list) return flash(seen, who)(rest, draft);
    const size = `Math.min(${MAX_IMPACT_SCALE},0.9+${list}.length/10)`;
    const on = draft.preferred.has(list) ? who : `${aim}||${who}`;
    return when(`${at}==0`, flash(seen, on, size))(rest, draft);
  };

export const heal = (who: string, percent: Amount, of: keyof typeof Measure = 'attack'): Step =>
  chain(
    act('battle_skillDirectHeal', { varName: who, expression: text(percent), damageType: text(Measure[of]) }),
    flash('heal', who),
  );

// ---- what is seen

const HITS = 'res/battle/role/effect/hit/hit.json';
const BULLETS = 'res/battle/role/effect/bullet/bullet.json';
const TACTICS = 'res/battle/role/effect/tactics/tactics.json';
const SNARES = 'res/battle/role/effect/snare/snare.json';
const MARKS = 'res/battle/common/buff/buff.json';

export const play = (animName: string): Step =>
  act('battle_playAnim', { varName: self, animName, loop: false, autoIdle: true });

/** The sound of a movement, for the moment when its blow lands. */
export const soundOf = (anim: string): Step =>
  animationsWithSound.includes(anim)
    ? act('battle_playSkillSound', { soundPath: `res/sound/${anim}.mp3` })
    : noop;

/** The variable that holds an effect while `show` prepares it. That takes no time, so that all effects can share it. */
const VIEW = 'view';
/** Plays a clip once at a place, then removes it. */
const show = (avatarPath: string, animName: string, where: Omit<ShowData, 'varName'>): Step =>
  chain(
    act('battle_addSpnAvatar', { avatarPath, varName: VIEW }),
    act('battle_showAvatar', { varName: VIEW, ...where }),
    act('battle_playAnim', { varName: VIEW, animName, disposeAfterAnim: true }),
  );
const onRole = (on: string): Omit<ShowData, 'varName'> => ({
  parentContainerType: 'itemContainer',
  parentContainerLayer: 'layer_aboveRole',
  parentContainerVarName: on,
});
/** A short effect on somebody. */
export const flash = (animName: string, on: string, size = '1'): Step =>
  show(HITS, animName, { ...onRole(on), scale: [size, size] });
/** The fighter's weapon darts out so far, to where he looks. */
export const lunge = (reach: number): Step =>
  show(HITS, 'thrust', { ...onRole(self), followSource: self, scale: [text(reach / 100), '1'] });
/** An effect that shows how far around somebody a blow reaches. */
export const showReach = (
  look: 'whirl' | 'slam' | 'fireWave' | 'iceWave' | 'thunderWave',
  on: string,
  reach: number,
): Step =>
  show(TACTICS, look, {
    ...onRole(on),
    parentContainerLayer: 'layer_belowRole',
    scale: [text(reach / 100), text(reach / 100)],
  });
const MIDDLE = ['293', '430'];
/** The effect of a tactic: at a place, or over the whole field. */
export const showTacticEffect = (animName: string, at?: string): Step =>
  show(TACTICS, animName, {
    parentContainerType: 'sceneUI',
    parentContainerLayer: 'role_aboveBattleArea',
    ...(at ? { parentContainerVarName: at } : { offsetXY: MIDDLE }),
  });

export const shake = act('battle_sceneShake', { effectType: FIELD_SHAKE_TYPE });
/** For the rarest skills alone: buttons and cards shake, too. */
export const shakeAll = act('battle_sceneShake', {});

// ---- states

export interface BuffOptions {
  ms: Amount;
  bad?: boolean;
  /** How many of the same state add up at most. */
  stacks?: number;
  /** The effect that is shown as long as the state lasts. */
  seen?: string;
  interval?: number;
  tag?: number;
  /** By default, the state gets a number of its own. */
  id?: string;
}
const state = <E extends EffectName>(
  who: string,
  effect: E,
  effectParam: EffectParams<E>,
  { ms, bad = false, stacks = 1, seen, interval, tag, id }: BuffOptions,
): Step =>
  act(
    'battle_addRoleBuff',
    (draft): BuffData => ({
      targetRoleId: who,
      defineId: id ?? `util.skillBuffId(${draft.nextBuff()})`,
      maxComposeNum: text(stacks),
      effectType: effects[effect].id,
      effectParam,
      triggerType: interval ? BuffTrigger.interval : BuffTrigger.immediately,
      triggerParam: { deltTime: optional(interval) },
      endTriggerType: BuffEnd.fixedTime,
      endTriggerParam: { fixedTime: text(ms) },
      composeType: BuffCompose.refresh,
      isBad: bad,
      buffTagType: tag,
      ...(seen && { viewType: 1, viewParam: lastingEffect(seen) }),
    }),
  );
const lastingEffect = (seen: string): BuffData['viewParam'] => ({
  avatarType: 'spn',
  avatarPath: seen === 'diaoxue' ? MARKS : HITS,
  animName: seen,
  loopAnimName: seen,
  scale: [1, 1],
});

type Prop = keyof typeof Attr;
const change = (
  who: string,
  prop: Prop,
  propParamType: 'a' | 'b',
  propParamValue: string,
  options: BuffOptions,
): Step => state(who, 'prop', { propType: Attr[prop], propParamType, propParamValue }, options);
/** Percent of what the property is: 20 raises by a fifth. */
export const raise = (who: string, prop: Prop, percent: Amount, options: BuffOptions): Step =>
  change(who, prop, 'a', `(${percent})*100`, options);
/** Percent points, for what begins at nothing: chances, more and less damage. */
export const add = (who: string, prop: Prop, points: Amount, options: BuffOptions): Step =>
  change(who, prop, 'b', `(${points})*100`, options);
/** A shield that takes whole blows, however heavy. It replaces the one that is still worn. */
export const addShield =
  (who: string, blows: Amount, ms: Amount): Step =>
  (rest, draft) => {
    const id = `util.skillBuffId(${draft.nextBuff()})`;
    const shield = change(who, 'shield', 'b', text(blows), { ms, seen: 'shield', id });
    return chain(run(`util.removeRoleBuff(${who},${id})`), shield)(rest, draft);
  };

export const slow = (who: string, percent: number, ms: Amount): Step =>
  raise(who, 'moveSpeed', -percent, { ms, bad: true, seen: 'slow' });
export const stun = (who: string, ms: Amount): Step =>
  state(who, 'stun', {}, { ms, bad: true, seen: 'stun' });
export const freeze = (who: string, ms: Amount): Step =>
  state(who, 'frost', {}, { ms, bad: true, seen: 'frozen' });
export const silence = (who: string, ms: Amount): Step =>
  state(who, 'silence', {}, { ms, bad: true, seen: 'silence' });
export const taunt = (who: string, ms: Amount): Step =>
  state(who, 'taunt', { sneerTargetRoleId: self }, { ms, bad: true, seen: 'taunt' });
export const invincible = (who: string, ms: Amount): Step =>
  state(who, 'invincible', {}, { ms, seen: 'invincible' });
export const resistControl = (who: string, ms: Amount): Step => state(who, 'steady', {}, { ms });

const damageOverTime =
  (effect: 'hurt' | 'bleed' | 'burn', element: number, seen?: string) =>
  (who: string, percent: Amount, ms: Amount, stacks = 1): Step =>
    state(
      who,
      effect,
      { causeDamageType: Measure.attack, causeRealDamageType: element, causeDamageValue: text(percent) },
      { ms, bad: true, stacks, seen, interval: 500 },
    );
/** These hurt every half second, by so many percent of the fighter's attack. */
export const burn = damageOverTime('burn', Element.fire, 'diaoxue');
export const bleed = damageOverTime('bleed', Element.none, 'bleed');
export const poison = damageOverTime('hurt', Element.none, 'poison');
export const shock = damageOverTime('hurt', Element.thunder);
export const healOverTime = (who: string, percent: Amount, ms: Amount, seen = 'mend'): Step =>
  state(
    who,
    'mend',
    { causeDamageType: Measure.attack, causeDamageValue: text(percent) },
    { ms, interval: 500, seen },
  );

// ---- moves

const move = (varName: string, kind: keyof typeof RoleMove, ...moveParam: Amount[]): Step =>
  act('battle_roleMove', { varName, moveType: RoleMove[kind], moveParam: moveParam.map(text) });

/** Pushes somebody away from the fighter. */
export const push = (who: string, distance: number, speed = 320): Step =>
  move(who, 'gravity', self, -speed, distance);
/** Moves the fighter itself away from somebody. */
export const retreatFrom = (who: string, distance: number, speed = 340): Step =>
  move(self, 'gravity', who, -speed, distance);
/**
 * Makes the fighter stay where he is for so long, whoever pushes: he is on a move that takes all that time and leads
 * nowhere.
 */
export const holdPosition = (ms: number): Step => move(self, 'fixedDirection', 0, 0.001, ms / 1_000_000);
const ARM = 50;
/**
 * The fighter runs up to somebody, or through him and so far beyond; nobody runs through a house. The next steps wait
 * until he has arrived.
 */
export const rushAt = (who: string, beyond = 0, speed = 460): Step => {
  const through = beyond > 0 ? `(!${who}.getInfo().isHouse)*${beyond}||` : '';
  const time = `(way+stop)*${1000 / speed}`;
  return chain(
    run(`way=util.ptDistance(${self},${who});stop=${through}-Math.min(${ARM},way)`),
    run(`util.changeRoleShareVar(${BUSY_UNTIL_VAR},${time})`),
    move(self, 'roundTarget', who, 'stop', 0, speed),
    pause(time),
  );
};

// ---- what flies

/** What can fly, and the effect that is seen where it lands. */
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

export interface Shot {
  look: keyof typeof IMPACT_EFFECTS;
  /** Percent of the attack for everybody it hits. */
  damage?: Amount;
  element?: ElementName;
  speed?: number;
  at?: string;
  /** Flies straight on and through so many enemies. Without this, a single shot follows its target. */
  pierce?: number;
  count?: Amount;
  spread?: number;
  radius?: number;
  reach?: number;
  /** Flies in a bow and takes so many ms; it works where it comes down. */
  lob?: number;
  /** Comes down from the sky, hits nobody on its way and works where it lands. */
  falls?: boolean;
  scale?: number;
  /** Jumps on to so many others, never twice to the same. */
  bounces?: number;
  onHit?: (one: string) => Step;
  /** What happens where the flight ends. */
  onEnd?: (place: string) => Step;
}

const NEW_BULLET = '_newBulletData_.baseInfo';
/** How slanted things fall from the sky, in degrees. They come from the upper left. */
const SLANT = ['20'];
export const shoot = ({
  look,
  damage,
  element = 'none',
  falls,
  speed = falls ? 1000 : 460,
  at,
  pierce,
  count = 1,
  spread = 0,
  radius = 6,
  reach,
  lob,
  scale = 1,
  bounces,
  onHit,
  onEnd,
}: Shot): Step => {
  const straight = pierce !== undefined || Number(count) !== 1;
  const seen = IMPACT_EFFECTS[look];
  const landed = (one: string): Step =>
    chain(
      seen ? flash(seen, one) : noop,
      onHit?.(one) ?? noop,
      bounces ? run(`struck[${one}.getInfo().id]=1;jumped=0`) : noop,
    );
  const hasLanded = Boolean(seen || onHit || bounces);
  const [moveType, moveParam] = falls
    ? [BulletMove.fallFromSky, SLANT]
    : lob
      ? [BulletMove.curve, ['70', text(lob)]]
      : straight
        ? [BulletMove.straight, ['1']]
        : [BulletMove.homing, []];
  const fire = act(
    'battle_addRoleBullet',
    (draft): BulletData => ({
      targetName: at,
      moveType,
      moveParam,
      effectType: damage === undefined ? ItemEffect.none : ItemEffect.damage,
      effectParam: text(damage ?? 0),
      realDamageType: Element[element],
      maxSpeed: text(speed),
      shapeType: 0,
      shapeParam: [text(radius)],
      throughTimes: optional(pierce),
      reflectTimes: optional(bounces),
      // The bullet splits for so many of the nearest ones; `callOnReflectTag` lets only the first go on whose target is
      // still untouched.
      reflectCount: optional(bounces),
      bulletCount: text(count),
      splitAngle: text(spread),
      lifeTime: straight && reach ? text(Math.round((reach / speed) * 1000)) : undefined,
      filterHouse: '1',
      scale: [text(scale), text(scale)],
      avatarType: 'spn',
      avatarPath: BULLETS,
      animName: look,
      callEffectTag: hasLanded
        ? draft.procedure(draft.name('landed'), landed('_bulletEffectTarget_'))
        : undefined,
      callOnReflectTag: bounces
        ? draft.procedure(
            draft.name('jumps'),
            run(
              `${NEW_BULLET}.isInvalid=jumped||struck[${NEW_BULLET}.atkTargetId];jumped=jumped||!${NEW_BULLET}.isInvalid`,
            ),
            run(`${NEW_BULLET}.triggeredMap=struck`),
          )
        : undefined,
      callOnDisposeTag: onEnd && draft.procedure(draft.name('ended'), onEnd('_sourceBullet_')),
    }),
  );
  return bounces
    ? chain(act('defineVar', { varName: 'struck', initJson: '{}' }), run('jumped=0'), fire)
    : fire;
};

// ---- what stays on the ground

/** The variable with those whom a zone reaches at this moment. */
export const inZone = '_snareAffectTargetList_';

export interface Zone {
  look?: 'fire' | 'ice' | 'poison' | 'arrows' | 'fireArrows';
  at: string;
  radius: number;
  ms: number;
  /** ms until it works for the first time. */
  after?: number;
  every?: number;
  damage?: Amount;
  element?: ElementName;
  /** The fighter's own side is healed in it, by so many percent of the attack. */
  heal?: Amount;
  onTick?: (one: string) => Step;
}

/** These looks fall from the sky and are drawn above all fighters; all others lie on the ground, below them. */
const FALLING_ZONES: Zone['look'][] = ['arrows', 'fireArrows'];
const AIR_DEPTH = 11_000;

export const zone = ({
  look,
  at,
  radius,
  ms,
  after = 100,
  every = 500,
  damage,
  element = 'none',
  heal,
  onTick,
}: Zone): Step =>
  act(
    'battle_addRoleSnare',
    (draft): SnareData => ({
      followSource: at,
      effectType:
        heal !== undefined ? ItemEffect.heal : damage !== undefined ? ItemEffect.damage : ItemEffect.none,
      effectParam: text(heal ?? damage ?? 0),
      realDamageType: Element[element],
      triggerType: SnareTrigger.times,
      triggerParam: [after, every, ms].map(text),
      moveType: SnareMove.stay,
      scale: [text(radius / 50), text(radius / 50)],
      offsetDeep: FALLING_ZONES.includes(look) ? AIR_DEPTH : undefined,
      selectTargetTag: selectionTag(draft, (heal === undefined ? enemies : allies)({ around: radius })),
      avatarType: 'spn',
      avatarPath: look && SNARES,
      animName: look,
      callEffectTag: onTick && draft.procedure(draft.name('felt'), each(inZone, onTick)),
    }),
  );

const offsetWithinField = (axis: 'x' | 'y', by: number, max: number): string =>
  `Math.max(0,Math.min(${max},_sourceRoleInfo_.getPosition().${axis}+(${by})))`;
/** Calls a unit to the fighter's side, with so many percent of the fighter's strength. */
export const summon = (unit: number, percent: number, dx = 0, dy = 0): Step =>
  run(
    `util.addExtraRole(${self},${unit},${percent},${offsetWithinField('x', dx, FIELD_WIDTH)},${offsetWithinField('y', dy, FIELD_HEIGHT)})`,
  );
