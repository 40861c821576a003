import type { AppEvent, AppEventDispatcher } from '../../../base/events';
import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import { RE, SE } from '../../define/battleEvents';

type RoleHandler = (data: any) => void;
interface Entry {
  handler: RoleHandler;
  receiver: unknown;
  removed: boolean;
}

/** Whom an event is about. */
const ROLE_OF: Readonly<Record<string, (data: any) => number>> = {
  [SE.roleUseSkill]: (data) => data.sourceRoleId,
  [SE.roleSkillFinish]: (data) => data.sourceRoleId,
  [SE.roleSkillBroken]: (data) => data.sourceRoleId,
  [RE.roleDamage]: (data) => data.targetRoleId,
  [RE.roleBuffStateChange]: (data) => data.sceneRoleId,
  [RE.changeManualCtrl]: (data) => data.targetRole?.getInfo().id,
};

/**
 * Events of a battle by the role they are about. Each role's mind listens to its own only: with hundreds of roles,
 * hundreds of handlers that merely compare an id would cost more than the fight.
 */
export class RoleEvents {
  private static readonly _all = new WeakMap<BattleDispatcher, RoleEvents>();
  private readonly _entries = new Map<string, Map<number, Entry[]>>();

  private constructor(private readonly _dispatcher: BattleDispatcher) {}

  static of(dispatcher: BattleDispatcher): RoleEvents {
    let events = RoleEvents._all.get(dispatcher);
    if (!events) RoleEvents._all.set(dispatcher, (events = new RoleEvents(dispatcher)));
    return events;
  }

  on(type: string, roleId: number, handler: RoleHandler, receiver: unknown): void {
    let roles = this._entries.get(type);
    if (!roles) {
      this._entries.set(type, (roles = new Map()));
      (this._dispatcher as AppEventDispatcher).on(type, this.route, this);
    }
    // A new list each time: one that is being called stays as it is.
    roles.set(roleId, [...(roles.get(roleId) ?? []), { handler, receiver, removed: false }]);
  }
  off(type: string, roleId: number, handler: RoleHandler, receiver: unknown): void {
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
    for (const entry of this._entries.get(type)?.get(ROLE_OF[type](data)) ?? []) {
      if (!entry.removed) entry.handler.call(entry.receiver, data);
    }
  }
}
