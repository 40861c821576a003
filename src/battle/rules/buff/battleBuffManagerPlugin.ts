import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { effectOf } from '../../define/effects';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleBuff, type BuffInfo } from '../../model/battleBuff';
import { BattlePluginModels } from '../battlePluginModels';
import { ObjectLimit } from '../limit';
import { BattleBuffEffectHandler } from './battleBuffEffectHandler';
import { blocksBuff } from './buffEffects';

/** IDs of 0 or less request a separate buff. Also returns false for NaN. */
const hasId = ({ defineId }: BuffInfo): boolean => defineId > 0;

/** Adds, combines, runs and removes buffs. */
export class BattleBuffManagerPlugin extends BattlePluginModels {
  /** ID for the next buff without one. Negative, so that it never matches an ID of scripts or tables. */
  private _nextUniqueId = -1000;
  private readonly _limit = new ObjectLimit(1000, 'buffs on a role or within a tick');
  private _buffsAddedInTick = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BE_addBuffToRole', this.onAddBuff, this);
    dispatcher[method]('BE_removeBuffFromRole', this.onRemoveRequest, this);
    dispatcher[method]('BE_buffAdded', this.onBuffAdded, this);
    dispatcher[method]('BE_buffRemoved', this.onBuffRemoved, this);
    dispatcher[method]('RE_roleDead', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleDeadOrRemoved, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
  }

  private onAddBuff({ data }: AppEvent<{ buffInfo: BuffInfo }>): void {
    const info = data.buffInfo;
    if (!this.canAdd(info)) return;
    if (this.stackWithExisting(info)) return;
    if (this.isFull(info.targetRoleId)) return;
    this.removeBlockedBuffs(info);
    // Callbacks of the removed buffs may have killed the role, or added the same buff.
    if (!this._roleModel.getAliveRoleById(info.targetRoleId)) return;
    if (this.stackWithExisting(info)) return;
    if (!hasId(info) || this.hasIdOfOtherBuff(info)) info.defineId = this._nextUniqueId--;
    this._buffsAddedInTick++;
    this._buffModel.addBuff(new BattleBuff(info));
  }
  private canAdd(info: BuffInfo): boolean {
    const { targetRoleId, masterBuffId } = info;
    if (!this._roleModel.getAliveRoleById(targetRoleId)) return false;
    if (!effectOf(info.effectType)) {
      reportError(`buff ${info.defineId} has no effect of type ${info.effectType}`);
      return false;
    }
    if (this.isBlocked(info)) return false;
    const isMasterMissing = masterBuffId > 0 && !this._buffModel.getRoleBuff(targetRoleId, masterBuffId);
    return !isMasterMissing;
  }
  /** Whether an existing buff of the role prevents the new one. */
  private isBlocked(info: BuffInfo): boolean {
    for (const existingBuff of this._buffModel.getRoleBuffMap(info.targetRoleId)?.values() ?? []) {
      if (existingBuff.handler && blocksBuff(existingBuff.getBuffInfo()!.effectType, info)) return true;
    }
    return false;
  }
  /** Removes the existing buffs that the new one prevents. */
  private removeBlockedBuffs(info: BuffInfo): void {
    this._buffModel.traversalRoleBuff(info.targetRoleId, (existingBuff) => {
      const existingInfo = existingBuff.getBuffInfo();
      if (existingInfo && blocksBuff(info.effectType, existingInfo)) this._buffModel.removeBuff(existingBuff);
    });
  }
  /** Adds the buff to an existing one. Returns false if there is none. */
  private stackWithExisting(info: BuffInfo): boolean {
    const handler = this.findExisting(info)?.handler;
    if (!handler) return false;
    handler.compose(info);
    return true;
  }
  private isFull(roleId: number): boolean {
    const buffCount = this._buffModel.getRoleBuffMap(roleId)?.size ?? 0;
    return this._limit.checkReached(buffCount) || this._limit.checkReached(this._buffsAddedInTick);
  }

  /** Finds the buff that the new one is added to. Buffs of the buff table are found by their row and owner. */
  private findExisting(info: BuffInfo): BattleBuff | undefined {
    const { targetRoleId, ownerRoleId, configId } = info;
    if (!hasId(info)) return undefined;
    if (configId === undefined) return this._buffModel.getRoleBuff(targetRoleId, info.defineId);
    for (const existingBuff of this._buffModel.getRoleBuffMap(targetRoleId)?.values() ?? []) {
      const other = existingBuff.getBuffInfo();
      if (other?.configId === configId && other.ownerRoleId === ownerRoleId) return existingBuff;
    }
    return undefined;
  }
  /** IDs of table buffs are computed from their row and owner, and two such pairs can have the same ID. */
  private hasIdOfOtherBuff(info: BuffInfo): boolean {
    const hasTakenId = this._buffModel.getRoleBuff(info.targetRoleId, info.defineId) !== undefined;
    return hasTakenId && !this.findExisting(info);
  }

  private onBuffAdded({ data }: AppEvent<{ battleBuff: BattleBuff }>): void {
    const buff = data.battleBuff;
    const info = buff.getBuffInfo()!;
    const handler = new BattleBuffEffectHandler(this.model, buff);
    buff.handler = handler;
    info.buffCallback?.onAddBuff?.(buff);
    this.addToMaster(info);
    // Callbacks and effects can remove the buff again, which unbinds its handler.
    if (handler.isBound()) handler.addBuff();
    if (!handler.isBound()) return;
    this._buffModel.notifyAfterBuffAdded(buff);
    if (handler.isBound() && handler.isExpired()) this._buffModel.removeBuff(buff);
  }

  /** Lets the buff end with the one that it depends on, if any. */
  private addToMaster({ masterBuffId, targetRoleId, defineId }: BuffInfo): void {
    if (masterBuffId <= 0) return;
    const master = this._buffModel.getRoleBuff(targetRoleId, masterBuffId)?.getBuffInfo();
    if (!master) return;
    master.subBufIds ??= [];
    master.subBufIds.push(defineId);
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
  private onRoleDeadOrRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._buffModel.traversalRoleBuff(data.sceneRole.getInfo().id, (buff) =>
      this._buffModel.removeBuff(buff),
    );
  }

  private onTick(): void {
    const dt = this._clockModel.getDeltTime();
    this._buffsAddedInTick = 0;
    // The loop over a `Map` includes entries that are added meanwhile, and skips removed ones.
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
