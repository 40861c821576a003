// All effects that buffs can have. Scripts, tables and recorded battles identify them by ID.

import type { SceneRoleBuffState } from './info/sceneRoleBuffState';

export type BuffFlag = {
  [K in keyof SceneRoleBuffState]: SceneRoleBuffState[K] extends { setLock: unknown } ? K : never;
}[keyof SceneRoleBuffState];

/**
 * Types of the parameters in scripts. Expressions are evaluated for each new buff, other values are used as they are.
 */
interface ParamTypes {
  expression: string;
  number: number;
  string: string;
  boolean: boolean;
}
type Params = Readonly<Record<string, keyof ParamTypes>>;

/** `causeDamageType` is an `AmountType`. The amount applies per stack. */
const amountParams = { causeDamageType: 'number', causeDamageValue: 'expression' } as const;
const damageParams = { ...amountParams, causeRealDamageType: 'number' } as const;

const effectTable = {
  none: { id: 0 },
  prop: {
    id: 1,
    params: {
      propType: 'number',
      /** "a", "c" and "d" are in basis points, "b" and "e" are absolute: see `PropertyComplexInfo`. */
      propParamType: 'string',
      propParamValue: 'expression',
      /** Keeps the change after the buff has ended. */
      propParamKeep: 'boolean',
    },
  },
  damage: { id: 2, params: damageParams },
  heal: { id: 3, params: amountParams },
  invincible: { id: 4, flag: 'invincible', blockedEffects: ['stun', 'stall', 'taunt'], blocksSlows: true },
  stun: { id: 5, flag: 'dizzy' },
  controlImmunity: {
    id: 6,
    flag: 'immuneControl',
    blockedEffects: ['stun', 'stall', 'bewitch', 'frost', 'taunt'],
    blocksSlows: true,
  },
  /** The parameter is the role that must be attacked. */
  taunt: { id: 7, flag: 'sneer', params: { sneerTargetRoleId: 'expression' } },
  untargetable: { id: 8, flag: 'cannotBeTarget' },
  dispel: { id: 9 },
  stunImmunity: { id: 10, flag: 'undizzy', blockedEffects: ['stun'] },
  frost: { id: 11, flag: 'frost' },
  frostImmunity: { id: 12, flag: 'unfrost', blockedEffects: ['frost'] },
  /** The next two only mark the target, for scripts that check them. */
  vulnerable: { id: 13 },
  changedSkill: { id: 14 },
  /**
   * `kill_DieType`: 0 kills by chance, 1 always. `killType` is the reported damage: the hit points (1) or their
   * maximum (2).
   */
  kill: { id: 15, params: { kill_DieType: 'number', killType: 'number', realKillType: 'number' } },
  silence: { id: 16, flag: 'silence' },
  bleed: { id: 17, params: damageParams },
  burn: { id: 18, params: damageParams },
  /** Stops piercing bullets at the target. */
  blocksPiercing: { id: 19, flag: 'unPierce' },
  bleedImmunity: { id: 20, blockedEffects: ['bleed'] },
  burnImmunity: { id: 21, blockedEffects: ['burn'] },
  immovable: { id: 22, flag: 'unmove' },
  /** Swaps the target's allies and enemies. */
  bewitch: { id: 23, flag: 'bewitch' },
  bewitchImmunity: { id: 24, flag: 'unBewitch', blockedEffects: ['bewitch'] },
  /** Paralyses the target: like `stun`, but with a separate immunity. */
  stall: { id: 25, flag: 'stall' },
  stallImmunity: { id: 26, flag: 'unStall', blockedEffects: ['stall'] },
} as const;

export type EffectName = keyof typeof effectTable;
type ParamsOf<E extends EffectName> = (typeof effectTable)[E] extends { params: infer P extends Params }
  ? P
  : Readonly<Record<string, never>>;
export type EffectParams<E extends EffectName> = {
  [K in keyof ParamsOf<E>]?: ParamTypes[ParamsOf<E>[K]];
};

type AllParams = typeof damageParams & ParamsOf<'prop'> & ParamsOf<'taunt'> & ParamsOf<'kill'>;
/** Parameters of all effects, after their expressions were evaluated. */
export type EffectValues = {
  [Name in keyof AllParams]: AllParams[Name] extends 'expression' ? number : ParamTypes[AllParams[Name]];
};

interface Effect {
  id: number;
  params?: Params;
  /** State of the target that is active while the buff lasts. */
  flag?: BuffFlag;
  /** Effects that a role can't have at the same time as this one. */
  blockedEffects?: readonly EffectName[];
  blocksSlows?: boolean;
}
export const effects: Readonly<Record<EffectName, Effect>> = effectTable;

const namesById = new Map(
  Object.entries(effectTable).map(([name, { id }]) => [id as number, name as EffectName]),
);
export const effectOf = (effectType: number): EffectName | undefined => namesById.get(effectType);
