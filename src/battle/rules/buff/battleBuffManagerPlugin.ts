import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { effectOf } from '../../define/effects';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleBuff, type BuffInfo } from '../../model/battleBuff';
import { BattlePluginModels } from '../battlePluginModels';
import { Limit } from '../limit';
import { BattleBuffEffectHandler } from './battleBuffEffectHandler';
import { refusesBuff } from './buffEffects';

/** Lets buffs in or keeps them out, runs them, and ends them. */
export class BattleBuffManagerPlugin extends BattlePluginModels {
  /** Id for the next buff that comes without one: it is never the same as another. */
  private _nextOwnId = -1000;
  private readonly _most = new Limit(1000, 'buffs on a role or within a tick');
  private _addedInTick = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    const { dispatcher } = this;
    dispatcher[method]('BE_addBuffToRole', this.onAddBuff, this);
    dispatcher[method]('BE_removeBuffFromRole', this.onRemoveRequest, this);
    dispatcher[method]('BE_buffAdded', this.onBuffAdded, this);
    dispatcher[method]('BE_buffRemoved', this.onBuffRemoved, this);
    dispatcher[method]('RE_roleDead', this.onRoleGone, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleGone, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
  }

  private onAddBuff({ data }: AppEvent<{ buffInfo: BuffInfo }>): void {
    const info = data.buffInfo;
    const { targetRoleId, masterBuffId } = info;
    if (!this._roleModel.getAliveRoleById(targetRoleId)) return;
    if (!effectOf(info.effectType)) {
      reportError(`buff ${info.defineId} has no effect of type ${info.effectType}`);
      return;
    }
    for (const live of this._buffModel.getRoleBuffMap(targetRoleId)?.values() ?? []) {
      if (live.handler && refusesBuff(live.getBuffInfo()!.effectType, info)) return;
    }
    if (masterBuffId > 0 && !this._buffModel.getRoleBuff(targetRoleId, masterBuffId)) return;
    if (this.compose(info) || this.isFull(targetRoleId)) return;
    for (const live of this._buffModel.getRoleBuffMap(targetRoleId)?.values() ?? []) {
      const liveInfo = live.getBuffInfo();
      if (liveInfo && refusesBuff(info.effectType, liveInfo)) this._buffModel.removeBuff(live);
    }
    // What the removed buffs did at their end may have killed the role, or put this very buff on it.
    if (!this._roleModel.getAliveRoleById(targetRoleId) || this.compose(info)) return;
    if (!(info.defineId > 0)) info.defineId = this._nextOwnId--;
    this._addedInTick++;
    this._buffModel.addBuff(new BattleBuff(info));
  }
  /** True when the same buff is there, and counts once more. */
  private compose(info: BuffInfo): boolean {
    const handler = this.findSame(info)?.handler;
    handler?.compose(info);
    return Boolean(handler);
  }
  private isFull(roleId: number): boolean {
    const live = this._buffModel.getRoleBuffMap(roleId)?.size ?? 0;
    return this._most.isReached(Math.max(live, this._addedInTick));
  }

  /**
   * The live buff that the new one joins. The number of a buff from the table is made of its row and its owner, and
   * two such pairs can give the same: then the second one gets a number of its own.
   */
  private findSame(info: BuffInfo): BattleBuff | undefined {
    const { targetRoleId, ownerRoleId, configId } = info;
    if (!(info.defineId > 0)) return undefined;
    const byId = this._buffModel.getRoleBuff(targetRoleId, info.defineId);
    if (configId === undefined) return byId;
    // The buff may live under a number of its own, although the one that had its number has ended.
    for (const live of this._buffModel.getRoleBuffMap(targetRoleId)?.values() ?? []) {
      const other = live.getBuffInfo();
      if (other?.configId === configId && other.ownerRoleId === ownerRoleId) return live;
    }
    if (byId) info.defineId = 0;
    return undefined;
  }

  private onBuffAdded({ data }: AppEvent<{ battleBuff: BattleBuff }>): void {
    const buff = data.battleBuff;
    const info = buff.getBuffInfo()!;
    const handler = new BattleBuffEffectHandler(this.model, buff);
    buff.handler = handler;
    info.buffCallback?.onAddBuff?.(buff);
    const master = info.masterBuffId > 0 && this._buffModel.getRoleBuff(info.targetRoleId, info.masterBuffId);
    const masterInfo = master ? master.getBuffInfo() : null;
    if (masterInfo) {
      masterInfo.subBufIds ??= [];
      masterInfo.subBufIds.push(info.defineId);
    }
    if (handler.isBound()) handler.addBuff();
    if (!handler.isBound()) return;
    this._buffModel.notifyAfterBuffAdded(buff);
    if (handler.isBound() && handler.isExpired()) this._buffModel.removeBuff(buff);
  }

  private onBuffRemoved({ data }: AppEvent<{ battleBuff: BattleBuff }>): void {
    const buff = data.battleBuff;
    const info = buff.getBuffInfo()!;
    info.buffCallback?.onRemoveBuff?.(buff);
    for (const id of info.subBufIds ?? []) this._buffModel.removeRoleBuff(info.targetRoleId, id);
    const { handler } = buff;
    if (!handler) return;
    buff.handler = null;
    handler.effectEnd();
    handler.dispose();
  }

  private onRemoveRequest({ data }: AppEvent<{ roleId: number; buffDefineId: number }>): void {
    this._buffModel.removeRoleBuff(data.roleId, data.buffDefineId);
  }
  private onRoleGone({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._buffModel.traversalRoleBuff(data.sceneRole.getInfo().id, (buff) =>
      this._buffModel.removeBuff(buff),
    );
  }

  private onTick(): void {
    const dt = this._clockModel.getDeltTime();
    this._addedInTick = 0;
    // Going through a `Map` also meets what is added meanwhile, and nothing that was removed.
    for (const buffs of this._buffModel.getAllRoleBuffMap().values()) {
      for (const buff of buffs.values()) {
        try {
          buff.handler?.tick(dt);
        } catch (error) {
          reportError(`buff ${buff.buffKey}`, error);
          this._buffModel.removeBuff(buff);
        }
        if (buff.handler?.isExpired()) this._buffModel.removeBuff(buff);
      }
    }
  }

  override dispose(): void {
    super.dispose();
    for (const buffs of this._buffModel.getAllRoleBuffMap().values()) {
      for (const buff of buffs.values()) buff.handler?.dispose();
    }
  }
}
