// All effects that buffs can have. Scripts, tables and recorded battles identify them by ID.

/** Flags of `SceneRoleBuffState` that effects set. */
export type BuffFlag =
  | 'invincible'
  | 'dizzy'
  | 'immuneControl'
  | 'sneer'
  | 'cannotBeTarget'
  | 'undizzy'
  | 'frost'
  | 'unfrost'
  | 'silence'
  | 'unPierce'
  | 'unmove'
  | 'bewitch'
  | 'unBewitch'
  | 'stall'
  | 'unStall';

// Parameters of the effects. `Amount` is an expression in scripts, which is evaluated for each new buff.

/** For damage and heals, despite the names. */
interface AmountParams<Amount> {
  /** An `AmountType`. */
  causeDamageType: number;
  /** Applies per stack. */
  causeDamageValue: Amount;
}
interface DamageParams<Amount> extends AmountParams<Amount> {
  /** An `Element`. */
  causeRealDamageType: number;
}
interface PropParams<Amount> {
  /** ID of the role property. */
  propType: number;
  /** "a", "c" and "d" are in basis points, all others are absolute: see `PropertyComplexInfo`. */
  propParamType: 'a' | 'b' | 'c' | 'd' | 'e' | 'base';
  propParamValue: Amount;
  /** Keeps the change after the buff has ended. */
  propParamKeep: boolean;
}
interface TauntParams<Role> {
  /** The role that must be attacked: an expression for the role in scripts, its ID afterwards. */
  sneerTargetRoleId: Role;
}
interface KillParams {
  /** 0: the target may survive, 1: kills always. */
  kill_DieType: number;
  /** Reported damage: the target's hit points (1) or their maximum (2). */
  killType: number;
  /** An `Element`. */
  realKillType: number;
}

/** Parameters in scripts, by effect. All others have none. */
interface ScriptParams {
  prop: PropParams<string>;
  damage: DamageParams<string>;
  heal: AmountParams<string>;
  taunt: TauntParams<string>;
  kill: KillParams;
  bleed: DamageParams<string>;
  burn: DamageParams<string>;
}
export type EffectParams<E extends EffectName> = E extends keyof ScriptParams
  ? Partial<ScriptParams[E]>
  : Record<string, never>;

/** Parameters of all effects, after their expressions were evaluated. */
export type EffectValues = PropParams<number> & DamageParams<number> & TauntParams<number> & KillParams;

const effectTable = {
  none: { id: 0 },
  prop: { id: 1, expressionParam: 'propParamValue' },
  damage: { id: 2, expressionParam: 'causeDamageValue' },
  heal: { id: 3, expressionParam: 'causeDamageValue' },
  invincible: { id: 4, flag: 'invincible', blockedEffects: ['stun', 'stall', 'taunt'], blocksSlows: true },
  stun: { id: 5, flag: 'dizzy' },
  controlImmunity: {
    id: 6,
    flag: 'immuneControl',
    blockedEffects: ['stun', 'stall', 'bewitch', 'frost', 'taunt'],
    blocksSlows: true,
  },
  taunt: { id: 7, flag: 'sneer', expressionParam: 'sneerTargetRoleId' },
  untargetable: { id: 8, flag: 'cannotBeTarget' },
  dispel: { id: 9 },
  stunImmunity: { id: 10, flag: 'undizzy', blockedEffects: ['stun'] },
  frost: { id: 11, flag: 'frost' },
  frostImmunity: { id: 12, flag: 'unfrost', blockedEffects: ['frost'] },
  /** The next two only mark the target, for scripts that check them. */
  vulnerable: { id: 13 },
  changedSkill: { id: 14 },
  kill: { id: 15 },
  silence: { id: 16, flag: 'silence' },
  bleed: { id: 17, expressionParam: 'causeDamageValue' },
  burn: { id: 18, expressionParam: 'causeDamageValue' },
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
interface Effect {
  id: number;
  /** Name of the parameter that is an expression. */
  expressionParam?: keyof EffectValues;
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
