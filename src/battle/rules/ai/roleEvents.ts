import type { AppEvent } from '../../../base/events';
import type { BattleDispatcher, BattleEvents } from '../../core/scene/battleDispatcher';

type RoleHandler = (data: any) => void;
interface Entry {
  handler: RoleHandler;
  receiver: unknown;
  removed: boolean;
}

/** The id of the role that an event is about. */
const ROLE_OF = {
  SE_roleUseSkill: (data) => data.sourceRoleId,
  SE_roleSkillFinish: (data) => data.sourceRoleId,
  SE_roleSkillBroken: (data) => data.sourceRoleId,
  RE_roleDamage: (data) => data.targetRoleId,
  RE_roleBuffStateChange: (data) => data.sceneRoleId,
  RE_changeManualCtrl: (data) => data.targetRole?.getInfo().id,
} satisfies { [K in keyof BattleEvents]?: (data: BattleEvents[K]) => number | undefined };
export type RoleEvent = keyof typeof ROLE_OF;

/**
 * Events of a battle by the role they are about. Each role's mind listens to its own only: with hundreds of roles,
 * hundreds of handlers that merely compare an id would cost more than the fight.
 */
export class RoleEvents {
  private static readonly _all = new WeakMap<BattleDispatcher, RoleEvents>();
  private readonly _entries = new Map<string, Map<number | undefined, Entry[]>>();

  private constructor(private readonly _dispatcher: BattleDispatcher) {}

  static of(dispatcher: BattleDispatcher): RoleEvents {
    let events = RoleEvents._all.get(dispatcher);
    if (!events) RoleEvents._all.set(dispatcher, (events = new RoleEvents(dispatcher)));
    return events;
  }

  on(type: RoleEvent, roleId: number, handler: RoleHandler, receiver: unknown): void {
    let roles = this._entries.get(type);
    if (!roles) {
      this._entries.set(type, (roles = new Map()));
      this._dispatcher.on(type, this.route, this);
    }
    // A new list each time: one that is being called stays as it is.
    roles.set(roleId, [...(roles.get(roleId) ?? []), { handler, receiver, removed: false }]);
  }
  off(type: RoleEvent, roleId: number, handler: RoleHandler, receiver: unknown): void {
    const roles = this._entries.get(type);
    const left = roles?.get(roleId)?.filter((entry) => {
      if (entry.handler !== handler || entry.receiver !== receiver) return true;
      entry.removed = true;
      return false;
    });
    if (left?.length) roles!.set(roleId, left);
    else roles?.delete(roleId);
  }

  private route({ type, data }: AppEvent): void {
    for (const entry of this._entries.get(type)?.get(ROLE_OF[type as RoleEvent](data)) ?? []) {
      if (!entry.removed) entry.handler.call(entry.receiver, data);
    }
  }
}
