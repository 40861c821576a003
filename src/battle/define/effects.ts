// All that a buff can do to its target. Scripts, tables and recorded battles know an effect by its number.

import type { SceneRoleBuffState } from './info/sceneRoleBuffState';

export type BuffFlag = {
  [K in keyof SceneRoleBuffState]: SceneRoleBuffState[K] extends { setLock: unknown } ? K : never;
}[keyof SceneRoleBuffState];

/** What a script writes for a parameter. An expression is worked out each time, the others are taken as they stand. */
interface ParamTypes {
  expression: string;
  number: number;
  string: string;
  boolean: boolean;
}
type Params = Readonly<Record<string, keyof ParamTypes>>;

/** `causeDamageType` is a `Measure`; the amount counts for each stack. */
const amount = { causeDamageType: 'number', causeDamageValue: 'expression' } as const;
const damage = { ...amount, causeRealDamageType: 'number' } as const;

const table = {
  none: { id: 0 },
  prop: {
    id: 1,
    params: {
      propType: 'number',
      /** "a", "c" and "d" change the number by ten-thousandths, "b" and "e" add to it: `PropertyComplexInfo`. */
      propParamType: 'string',
      propParamValue: 'expression',
      /** The change stays when the buff has ended. */
      propParamKeep: 'boolean',
    },
  },
  hurt: { id: 2, params: damage },
  mend: { id: 3, params: amount },
  invincible: { id: 4, flag: 'invincible', refuses: ['stun', 'stall', 'taunt'], refusesSlows: true },
  stun: { id: 5, flag: 'dizzy' },
  steady: {
    id: 6,
    flag: 'immuneControl',
    refuses: ['stun', 'stall', 'bewitch', 'frost', 'taunt'],
    refusesSlows: true,
  },
  /** The parameter yields the role that must be attacked. */
  taunt: { id: 7, flag: 'sneer', params: { sneerTargetRoleId: 'expression' } },
  hidden: { id: 8, flag: 'cannotBeTarget' },
  dispel: { id: 9 },
  noStun: { id: 10, flag: 'undizzy', refuses: ['stun'] },
  frost: { id: 11, flag: 'frost' },
  noFrost: { id: 12, flag: 'unfrost', refuses: ['frost'] },
  /** These two only mark their target, for scripts that ask. */
  vulnerable: { id: 13 },
  changedSkill: { id: 14 },
  kill: { id: 15, params: { kill_DieType: 'number', killType: 'number', realKillType: 'number' } },
  silence: { id: 16, flag: 'silence' },
  bleed: { id: 17, params: damage },
  burn: { id: 18, params: damage },
  /** Piercing bullets end at the target. */
  solid: { id: 19, flag: 'unPierce' },
  noBleed: { id: 20, refuses: ['bleed'] },
  noBurn: { id: 21, refuses: ['burn'] },
  rooted: { id: 22, flag: 'unmove' },
  bewitch: { id: 23, flag: 'bewitch' },
  noBewitch: { id: 24, flag: 'unBewitch', refuses: ['bewitch'] },
  stall: { id: 25, flag: 'stall' },
  noStall: { id: 26, flag: 'unStall', refuses: ['stall'] },
} as const;

export type EffectName = keyof typeof table;
export type EffectParams<E extends EffectName> = (typeof table)[E] extends { params: infer P extends Params }
  ? { [K in keyof P]?: ParamTypes[P[K]] }
  : Record<string, never>;

interface Effect {
  id: number;
  params?: Params;
  /** State of the target that is on as long as the buff lasts. */
  flag?: BuffFlag;
  /** Effects that no role can have together with this one. */
  refuses?: readonly EffectName[];
  refusesSlows?: boolean;
}
export const effects: Readonly<Record<EffectName, Effect>> = table;

const names = new Map(Object.entries(table).map(([name, { id }]) => [id as number, name as EffectName]));
export const effectOf = (effectType: number): EffectName | undefined => names.get(effectType);
