import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import type { BattleDispatcher, BattleEvents } from '../../core/scene/battleDispatcher';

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

/** State of a role's AI, or a part of it, that reacts to events about the role. */
export interface RoleEventListener {
  onRoleEvent(data: BattleEvents[RoleEvent]): void;
}

/**
 * Dispatches battle events by role. The AI of each role listens only to its own events, because hundreds of handlers
 * that just compare an ID would cost more than the battle itself.
 */
export class RoleEvents {
  private static readonly _instances = new WeakMap<BattleDispatcher, RoleEvents>();
  /** Listeners by event and role ID. There is only one for each, because a role is in one state at a time. */
  private readonly _listeners = new Map<string, Map<number | undefined, RoleEventListener>>();

  private constructor(private readonly _dispatcher: BattleDispatcher) {}

  static of(dispatcher: BattleDispatcher): RoleEvents {
    let events = RoleEvents._instances.get(dispatcher);
    if (!events) {
      events = new RoleEvents(dispatcher);
      RoleEvents._instances.set(dispatcher, events);
    }
    return events;
  }

  on(type: RoleEvent, roleId: number, listener: RoleEventListener): void {
    let listenersByRole = this._listeners.get(type);
    if (!listenersByRole) {
      listenersByRole = new Map();
      this._listeners.set(type, listenersByRole);
      this._dispatcher.addEventListener(type, this.dispatchToRole, this);
    }
    // Two monitors of a state must not listen to the same event, because only the last one would be called.
    if (listenersByRole.has(roleId)) reportError(`role ${roleId} listens to ${type} twice`);
    listenersByRole.set(roleId, listener);
  }
  off(type: RoleEvent, roleId: number): void {
    this._listeners.get(type)?.delete(roleId);
  }

  private dispatchToRole({ type, data }: AppEvent<never>): void {
    const roleId = ROLE_ID_GETTERS[type as RoleEvent](data);
    this._listeners.get(type)?.get(roleId)?.onRoleEvent(data);
  }
}
