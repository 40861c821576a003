import type { AppEvent } from '../../../base/events';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleViewPlugin } from '../viewPlugin';

/** Base class for overlays of living roles, such as hit point bars. Battles in the background have none. */
export abstract class RoleOverlayPlugin<Overlay> extends BattleViewPlugin {
  /** Attached overlays, by role ID. */
  protected readonly _overlays = new Map<number, Overlay>();

  /** Creates the overlay of a role. Returns null if the role needs none. */
  protected abstract attach(role: BattleSceneRole): Overlay | null;
  protected abstract detach(overlay: Overlay): void;
  protected abstract onViewTick(): void;

  override onActive(): void {
    super.onActive();
    this.addAll();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleAdded', this.onAdded, this);
    this.dispatcher[method]('RE_roleRevived', this.onAdded, this);
    this.dispatcher[method]('RE_roleDead', this.onRemoved, this);
    this.dispatcher[method]('RE_rolePrevDispose', this.onRemoved, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }
  private onAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.add(data.sceneRole);
  }
  private onRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this.remove(data.sceneRole.getInfo().id);
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    if (isInBackground) this.clear();
    else this.addAll();
  }

  private addAll(): void {
    for (const role of this._roleModel.aliveRoles()) this.add(role);
  }
  private add(role: BattleSceneRole): void {
    const { id } = role.getInfo();
    if (this.isInBackground || !role.getAvatarProxy() || this._overlays.has(id)) return;
    const overlay = this.attach(role);
    if (overlay) this._overlays.set(id, overlay);
  }
  private remove(id: number): void {
    const overlay = this._overlays.get(id);
    if (!overlay) return;
    this._overlays.delete(id);
    this.detach(overlay);
  }
  private clear(): void {
    for (const id of [...this._overlays.keys()]) this.remove(id);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this.clear();
    super.dispose();
  }
}
