import { slotOf } from '../core/expression';
import type { BattleDispatcher, BattleEvents } from '../core/scene/battleDispatcher';
import type { BattleModel } from '../core/scene/battleModel';
import { TimelineActionBase } from '../core/timeline/actionBase';
import { ProcedureAction } from '../core/timeline/procedureAction';
import type { TimelinePlayer } from '../core/timeline/timelinePlayer';
import type { Values } from '../core/timeline/varScope';
import type { XY } from '../define/geometry/mathUtil';
import { SceneObjectInfo } from '../define/info/sceneObjectInfo';
import type { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { isSceneObject } from '../define/object/sceneObjects';

/** Returns a function that reads a variable. Faster than `getEnv`, for variables that most actions need. */
const createReader = <T>(name: string): ((player: TimelinePlayer) => T) => {
  const slot = slotOf(name);
  return (player) => player.getEnvMap().read(slot) as T;
};
/** Typed access to the built-in variables of a skill script. */
export const scriptEnv = {
  source: createReader<BattleSceneRole>('_sourceRole_'),
  skill: createReader<SceneRoleSkillInfo>('_skillInfo_'),
  model: createReader<BattleModel>('_model_'),
  dispatcher: createReader<BattleDispatcher>('_dispatcher_'),
  isSpecAtk: (player: TimelinePlayer): boolean => Boolean(player.getEnv('_isSpecSkillAttack_')),
  /** Returns the speed of the skill's animations: for basic attacks the role's attack speed, otherwise 1. */
  animSpeed: (player: TimelinePlayer): number =>
    player.getEnv<(() => number) | undefined>('_animSpeedUpFunc_')?.() ?? 1,
};

TimelineActionBase.describeOwner = (player) => {
  const skill = player && scriptEnv.skill(player);
  return skill ? `skillId:${skill.skillInfo.skillId} path:${skill.skillInfo.timelinePath}` : '';
};

/** Returns the position of an object, which changes as it moves, or the given point. Returns null for other values. */
export function positionOf(value: unknown): XY | null {
  if (isSceneObject(value)) return value.getInfo().getPosition();
  if (value instanceof SceneObjectInfo) return value.getPosition();
  const point = value as XY | null | undefined;
  return point && Number.isFinite(point.x) && Number.isFinite(point.y) ? point : null;
}

/** Returns -1 for objects that face left: offsets from them are mirrored. */
export const getOffsetDirection = (anchor: unknown): number =>
  isSceneObject(anchor) && !anchor.getInfo().faceRight ? -1 : 1;

type Callback = (...args: never[]) => void;
/**
 * Tag of a procedure, and a function that converts the arguments of its callback to variables, such as
 * `['onHit', (_sourceBullet_) => ({ _sourceBullet_ })]`.
 */
type ProcedureCall<Args extends unknown[] = never[]> = [
  tag: string | undefined,
  toVariables: (...args: Args) => Values,
];

/** Base class for actions that change the battle. They fire requests, which the rules handle before `fire` returns. */
export abstract class BattleAction<D extends object> extends TimelineActionBase<D> {
  protected get source(): BattleSceneRole {
    return scriptEnv.source(this.getBindPlayer());
  }
  protected get skill(): SceneRoleSkillInfo {
    return scriptEnv.skill(this.getBindPlayer());
  }
  protected get model(): BattleModel {
    return scriptEnv.model(this.getBindPlayer());
  }
  protected fire<K extends keyof BattleEvents, T extends BattleEvents[K]>(event: K, data: T): T {
    scriptEnv.dispatcher(this.getBindPlayer()).dispatchEventWith(event, data);
    return data;
  }
  /** Evaluates an amount. Returns 0 if it isn't a finite number. */
  protected getNumber(key: keyof D & string): number {
    const amount = this.getExpValue<number>(key) ?? 0;
    if (Number.isFinite(amount)) return amount;
    this.logError(`"${key}" is not a number `, amount);
    return 0;
  }
  /** Evaluates a list [x, y]. Uses `defaultValue` for missing values, and for both if the list has another length. */
  protected getXY(key: 'scale' | 'offsetXY', defaultValue: number): number[] {
    const values = this.getExpArray<number | undefined>(key);
    if (values.length !== 2) return [defaultValue, defaultValue];
    return values.map((value) => value ?? defaultValue);
  }
  protected logError(message: string, value?: unknown): void {
    console.error(`${message}${this.__DEBUG_getSkillInfo()}`, value ?? '');
  }

  /** Creates callbacks that start procedures of the script. Returns null if none of the tags exists. */
  protected createCallbacks<C extends { [M in keyof C]?: Callback }>(
    calls: { [M in keyof C]?: ProcedureCall<Parameters<NonNullable<C[M]>>> },
  ): C | null {
    const player = this.getBindPlayer();
    const _isSpecSkillAttack_ = player.getEnv('_isSpecSkillAttack_');
    const callbacks: Record<string, Callback> = {};
    for (const [name, [tag, toVariables]] of Object.entries(calls as Record<string, ProcedureCall>)) {
      const procedure = tag ? player.getActionByTag(tag) : null;
      if (!(procedure instanceof ProcedureAction)) continue;
      callbacks[name] = (...args) => {
        // Bullets and buffs can outlive the script that created them.
        if (this.hasDisposed()) return;
        player.runSafely(() => procedure.startProcedure({ ...toVariables(...args), _isSpecSkillAttack_ }));
      };
    }
    return Object.keys(callbacks).length > 0 ? (callbacks as C) : null;
  }
}
