import { BattleModelBase } from '../core/scene/battleModel';
import type { BattleBuff } from './battleBuff';

/**
 * Buffs on all roles. Roles are processed in the order of their first buff, and buffs in the order of adding.
 *
 * A new buff fires three events: `BE_onBuffAdd`, whose listeners can still remove it, `BE_buffAdded`, which starts its
 * effect, and then `BE_afterBuffAdded`. Its removal fires `BE_onBuffRemove`, `BE_buffRemoved` and `BE_afterBuffRemoved`.
 */
export class BuffModel extends BattleModelBase {
  private readonly _buffsByRole = new Map<number, Map<number, BattleBuff>>();
  private readonly _taggedBuffsByRole = new Map<number, Map<number, BattleBuff[]>>();

  constructor() {
    super('buffModel');
  }

  getAllRoleBuffMap(): ReadonlyMap<number, ReadonlyMap<number, BattleBuff>> {
    return this._buffsByRole;
  }
  getRoleBuffMap(roleId: number): ReadonlyMap<number, BattleBuff> | undefined {
    return this._buffsByRole.get(roleId);
  }
  getRoleBuff(roleId: number, defineId: number): BattleBuff | undefined {
    return this._buffsByRole.get(roleId)?.get(defineId);
  }
  traversalRoleBuff(roleId: number, visitor: (buff: BattleBuff) => void): void {
    for (const buff of this._buffsByRole.get(roleId)?.values() ?? []) visitor(buff);
  }

  addBuff(battleBuff: BattleBuff): void {
    const { targetRoleId, defineId } = battleBuff.getBuffInfo()!;
    let buffs = this._buffsByRole.get(targetRoleId);
    if (!buffs) {
      buffs = new Map();
      this._buffsByRole.set(targetRoleId, buffs);
    }
    buffs.set(defineId, battleBuff);
    this.dispatcher.fire('BE_onBuffAdd', { battleBuff });
    if (battleBuff.hasDisposed()) return;
    // A listener has added the same buff again. Only that one stays.
    if (buffs.get(defineId) !== battleBuff) {
      battleBuff.dispose();
      return;
    }
    this.addTag(battleBuff);
    this.dispatcher.fire('BE_buffAdded', { battleBuff });
  }
  notifyAfterBuffAdded(battleBuff: BattleBuff): void {
    this.dispatcher.fire('BE_afterBuffAdded', { battleBuff });
  }
  removeBuff(battleBuff: BattleBuff): void {
    const info = battleBuff.getBuffInfo();
    if (!info) return;
    const buffs = this._buffsByRole.get(info.targetRoleId);
    // Listeners may request the same removal again.
    if (buffs?.get(info.defineId) !== battleBuff) return;
    buffs.delete(info.defineId);
    this.dispatcher.fire('BE_onBuffRemove', { battleBuff });
    this.removeTag(battleBuff);
    this.dispatcher.fire('BE_buffRemoved', { battleBuff });
    this.dispatcher.fire('BE_afterBuffRemoved', { battleBuff });
    battleBuff.dispose();
  }
  removeRoleBuff(roleId: number, defineId: number): void {
    const buff = this.getRoleBuff(roleId, defineId);
    if (buff) this.removeBuff(buff);
  }

  /** Returns the internal list. Copy it before you change buffs. */
  getRoleTagBuffList(roleId: number, tagType: number): readonly BattleBuff[] | undefined {
    return this._taggedBuffsByRole.get(roleId)?.get(tagType);
  }
  private addTag(buff: BattleBuff): void {
    const { targetRoleId: sceneRoleId, buffTagType: buffType = 0 } = buff.getBuffInfo()!;
    // `!(…)` is also true for NaN.
    if (!(buffType > 0)) return;
    let buffsByTag = this._taggedBuffsByRole.get(sceneRoleId);
    if (!buffsByTag) {
      buffsByTag = new Map();
      this._taggedBuffsByRole.set(sceneRoleId, buffsByTag);
    }
    const buffs = buffsByTag.get(buffType);
    if (buffs) buffs.push(buff);
    else buffsByTag.set(buffType, [buff]);
    this.dispatcher.fire('BE_roleSpecBuffChanged', { sceneRoleId, buffType, isAdd: true });
  }
  private removeTag(buff: BattleBuff): void {
    const { targetRoleId: sceneRoleId, buffTagType: buffType = 0 } = buff.getBuffInfo()!;
    const buffs = this._taggedBuffsByRole.get(sceneRoleId)?.get(buffType);
    const index = buffs?.indexOf(buff) ?? -1;
    if (!buffs || index < 0) return;
    buffs.splice(index, 1);
    this.dispatcher.fire('BE_roleSpecBuffChanged', { sceneRoleId, buffType, isAdd: false });
  }

  override dispose(): void {
    for (const buffs of this._buffsByRole.values()) for (const buff of buffs.values()) buff.dispose();
    this._buffsByRole.clear();
    this._taggedBuffsByRole.clear();
    super.dispose();
  }

  // All below is unused so far, meant for scripts that check for buffs with an effect.
  hasBuffEffect(roleId: number, effectType: number): boolean {
    for (const buff of this._buffsByRole.get(roleId)?.values() ?? []) {
      if (buff.getBuffInfo()?.effectType === effectType) return true;
    }
    return false;
  }
}
