// For modes without bars over the roles, which else hold what bosses say.

import type { AppEvent } from '../../../base/events';
import { ClockEvent } from '../../../battle/core/clock/clockModelBase';
import { RE, UE } from '../../../battle/define/battleEvents';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleRoleTalkComp } from '../../ui/BattleCore';
import { BattleViewPlugin } from '../viewPlugin';
import { B_BattleRoleTalkComp } from './roleBars';

const free: BattleRoleTalkComp[] = [];

export class BattleRoleTalkViewPlugin extends BattleViewPlugin {
  private readonly _talks = new Map<number, BattleRoleTalkComp>();

  override onActive(): void {
    super.onActive();
    this.addAll();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method](RE.roleAdded, this.onAdded, this);
    this.dispatcher[method](RE.rolePrevDispose, this.onGone, this);
    this.dispatcher[method](ClockEvent.VIEW_TICK, this.onViewTick, this);
    this.dispatcher[method](UE.enterBackground, this.onBackground, this);
  }
  private onAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.add(data.sceneRole);
  }
  private onGone({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.remove(data.sceneRole.getInfo().id);
  }
  private onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (data.isBack) this.clear();
    else this.addAll();
  }
  private onViewTick(): void {
    for (const talk of this._talks.values())
      B_BattleRoleTalkComp.of(talk).onTick(this._recordModel.battleRecordTime);
  }

  private addAll(): void {
    for (const role of this._roleModel.livingRoles()) this.add(role);
  }
  private add(role: BattleSceneRole): void {
    const info = role.getInfo();
    const proxy = role.getAvatarProxy();
    if (!this.ui.isHelperEnabled || !proxy || !info.isBoss || this._talks.has(info.id)) return;
    const talk = free.pop() ?? BattleRoleTalkComp.createInstance();
    if (!talk) return;
    talk.awake();
    B_BattleRoleTalkComp.of(talk).setTalkInfos(info.getDefineInfo()?.refreshCfg?.dialogue?.split('#') ?? []);
    proxy.addChildToLayer('layer_roleTopUI', talk.displayObject);
    this._talks.set(info.id, talk);
  }
  private remove(id: number): void {
    const talk = this._talks.get(id);
    if (!talk) return;
    this._talks.delete(id);
    // In the background its figure has taken it along.
    if (talk.displayObject.destroyed) {
      talk.dispose();
      return;
    }
    talk.displayObject.removeFromParent();
    talk.sleep();
    free.push(talk);
  }
  private clear(): void {
    for (const id of [...this._talks.keys()]) this.remove(id);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this.clear();
    super.dispose();
  }
}
