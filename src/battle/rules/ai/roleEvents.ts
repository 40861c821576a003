import type { AppEvent } from '../../../base/events';
import type { BattleDispatcher, BattleEvents } from '../../core/scene/battleDispatcher';

type RoleHandler<K extends RoleEvent> = (data: BattleEvents[K]) => void;
interface Subscription {
  /** Accepts the data of its event. */
  handler: (data: never) => void;
  thisArg: unknown;
  /** Prevents calls of handlers that are removed during a dispatch. */
  isRemoved: boolean;
}

/** For each event, gets the ID of the role that it is about. */
const ROLE_ID_GETTERS = {
  SE_roleUseSkill: (data) => data.sourceRoleId,
  SE_roleSkillFinish: (data) => data.sourceRoleId,
  SE_roleSkillBroken: (data) => data.sourceRoleId,
  RE_roleDamage: (data) => data.targetRoleId,
  RE_roleBuffStateChange: (data) => data.sceneRoleId,
  RE_changeManualCtrl: (data) => data.targetRole?.getInfo().id,
} satisfies { [K in keyof BattleEvents]?: (data: BattleEvents[K]) => number | undefined };
export type RoleEvent = keyof typeof ROLE_ID_GETTERS;

/**
 * Dispatches battle events by role. The AI of each role listens only to its own events, because hundreds of handlers
 * that just compare an ID would cost more than the battle itself.
 */
export class RoleEvents {
  private static readonly _instances = new WeakMap<BattleDispatcher, RoleEvents>();
  /** Handlers by event and role ID. */
  private readonly _subscriptions = new Map<string, Map<number | undefined, Subscription[]>>();

  private constructor(private readonly _dispatcher: BattleDispatcher) {}

  static of(dispatcher: BattleDispatcher): RoleEvents {
    let events = RoleEvents._instances.get(dispatcher);
    if (!events) RoleEvents._instances.set(dispatcher, (events = new RoleEvents(dispatcher)));
    return events;
  }

  on<K extends RoleEvent>(type: K, roleId: number, handler: RoleHandler<K>, thisArg: unknown): void {
    let subscriptionsByRole = this._subscriptions.get(type);
    if (!subscriptionsByRole) {
      this._subscriptions.set(type, (subscriptionsByRole = new Map()));
      this._dispatcher.addEventListener(type, this.dispatchToRole, this);
    }
    // Creates a new list, because the old one may be iterated at the moment.
    subscriptionsByRole.set(roleId, [
      ...(subscriptionsByRole.get(roleId) ?? []),
      { handler, thisArg, isRemoved: false },
    ]);
  }
  off<K extends RoleEvent>(type: K, roleId: number, handler: RoleHandler<K>, thisArg: unknown): void {
    const subscriptionsByRole = this._subscriptions.get(type);
    const remainingSubscriptions = subscriptionsByRole?.get(roleId)?.filter((subscription) => {
      if (subscription.handler !== handler || subscription.thisArg !== thisArg) return true;
      subscription.isRemoved = true;
      return false;
    });
    if (remainingSubscriptions?.length) subscriptionsByRole!.set(roleId, remainingSubscriptions);
    else subscriptionsByRole?.delete(roleId);
  }

  private dispatchToRole({ type, data }: AppEvent<never>): void {
    const roleId = ROLE_ID_GETTERS[type as RoleEvent](data);
    for (const subscription of this._subscriptions.get(type)?.get(roleId) ?? []) {
      if (!subscription.isRemoved) subscription.handler.call(subscription.thisArg, data);
    }
  }
}
