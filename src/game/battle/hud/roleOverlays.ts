import type { AppEvent } from '../../../base/events';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleViewPlugin } from '../viewPlugin';

/** Something hangs over the roles as long as they live; a battle in the background has none of it. */
export abstract class RoleOverlayPlugin<H> extends BattleViewPlugin {
  /** By the role's id. */
  protected readonly _held = new Map<number, H>();

  /** Null for a role that needs none. */
  protected abstract attach(role: BattleSceneRole): H | null;
  protected abstract detach(held: H): void;
  protected abstract onViewTick(): void;

  override onActive(): void {
    super.onActive();
    this.addAll();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleAdded', this.onAdded, this);
    this.dispatcher[method]('RE_roleRevived', this.onAdded, this);
    this.dispatcher[method]('RE_roleDead', this.onGone, this);
    this.dispatcher[method]('RE_rolePrevDispose', this.onGone, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    // Not fired yet: see `BattleUIModel`.
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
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

  private addAll(): void {
    for (const role of this._roleModel.aliveRoles()) this.add(role);
  }
  private add(role: BattleSceneRole): void {
    const { id } = role.getInfo();
    if (!this.ui.isHelperEnabled || !role.getAvatarProxy() || this._held.has(id)) return;
    const held = this.attach(role);
    if (held) this._held.set(id, held);
  }
  private remove(id: number): void {
    const held = this._held.get(id);
    if (!held) return;
    this._held.delete(id);
    this.detach(held);
  }
  private clear(): void {
    for (const id of [...this._held.keys()]) this.remove(id);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this.clear();
    super.dispose();
  }
}
