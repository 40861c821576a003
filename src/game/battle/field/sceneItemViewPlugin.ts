import type { AppEvent } from '../../../base/events';
import { ENEMY } from '../../../battle/define/camps';
import { SceneObjectType } from '../../../battle/define/info/sceneObjectInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { BaseSceneObject, BattleSceneAvatarView } from '../../../battle/define/object/sceneObjects';
import type { Node } from '../../../engine/display/node';
import { destroyPendingAvatars } from '../avatar/avatars';
import { RoleAvatar } from '../avatar/roleAvatar';
import { BATTLE_AREA } from '../uiModel';
import { BattleViewPlugin } from '../viewPlugin';
import {
  CrowdLayout,
  type CrowdMember,
  createDepthOffset,
  type DrawOffset,
  type GroundBounds,
} from './crowdLayout';

const containerOf = (item: BaseSceneObject): Node | null => {
  const container = item.getAvatarProxy()?.getContainer() as Node | null | undefined;
  return container && !container.destroyed ? container : null;
};
/** The enemy's house is drawn below its point, clear of the title. Blows are seen at its gate. */
const GATE_OFFSET_Y = 64;
/** Upper end of the ground: below the enemy's house, beside it below title and buttons. Bosses stand lower. */
const GROUND_TOP = 122;
const HOUSE_GROUND = { middle: 293, half: 170, deep: 46, large: 60 };
/** Lower end of the ground: above the roofs of the player's house. */
const HOUSE_ROOF = { half: 100, y: 785 };
const groundBoundsAt: GroundBounds = (x, large) => {
  const aside = Math.abs(x - HOUSE_GROUND.middle);
  const foot = HOUSE_GROUND.deep * Math.sqrt(Math.max(0, 1 - (aside / HOUSE_GROUND.half) ** 2));
  return [
    GROUND_TOP + foot + (large ? HOUSE_GROUND.large : 0),
    aside < HOUSE_ROOF.half ? HOUSE_ROOF.y : Number.POSITIVE_INFINITY,
  ];
};
const EFFECT_LAYERS = ['layer_belowRole', 'layer_aboveRole', 'layer_roleEffect'];
/** What lies on the ground is under everybody's feet. */
const GROUND_DEPTH = 10_000;
/** Opacity of what lies on the ground before the enemy's gate. */
const GATE_OPACITY = 0.5;

/** Moves everything on the field smoothly between the steps of the fight; what is nearer covers what is behind it. */
export class SceneItemViewPlugin extends BattleViewPlugin {
  private _avatarViews: BattleSceneAvatarView[] = [];
  private readonly _objects: BaseSceneObject[] = [];
  /** When figures were last sorted by depth: once for each step of the fight, as a new order costs much to draw. */
  private _sortedAt = -1;
  private readonly _crowd = new CrowdLayout<BaseSceneObject>();
  /** How far each figure is drawn beside its place. It follows what `_crowd` says smoothly. */
  private readonly _shifts = new WeakMap<BaseSceneObject, DrawOffset>();
  /** How much nearer than they stand some are drawn. */
  private _advances = new Map<BaseSceneObject, number>();

  override onActive(): void {
    this.collect();
    for (const item of this._objects) this.show(item);
    super.onActive();
    this.onViewTick();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRole, this);
    this.dispatcher[method]('IE_itemAdded', this.onItem, this);
    this.dispatcher[method]('UE_timelineSceneAvatarViewAdd', this.onAvatarView, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    // Not fired yet: see `BattleUIModel`.
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }

  private onRole({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { sceneRole } = data;
    const { isHouse, campId } = sceneRole.getInfo();
    const avatar = sceneRole.getAvatarProxy();
    if (isHouse && campId === ENEMY && avatar instanceof RoleAvatar)
      for (const name of EFFECT_LAYERS) avatar.getLayer(name)!.y = GATE_OFFSET_Y;
    this.show(sceneRole);
  }
  private onItem({ data }: AppEvent<{ item: BaseSceneObject }>): void {
    this.show(data.item);
  }
  private onAvatarView({ data }: AppEvent<{ avatarView: BattleSceneAvatarView }>): void {
    this._avatarViews.push(data.avatarView);
    this.show(data.avatarView);
  }
  private onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (data.isBack) return;
    this.collect();
    for (const item of this._objects) this.show(item);
  }

  private show(item: BaseSceneObject): void {
    const container = containerOf(item);
    if (!container) return;
    this.ui.addBattleSceneView(BATTLE_AREA, container);
    this.place(item, container);
  }
  private shownY(item: BaseSceneObject): number {
    const info = item.getInfo();
    const { x, y } = info.viewPos ?? { x: 0, y: 0 };
    // Patches of ground and spells are seen where those stand whom they hurt, and leave the house to be seen.
    if (info.type === SceneObjectType.snare || info.type === SceneObjectType.avatarView)
      return Math.max(groundBoundsAt(x, false)[0], this.ui.getViewLogicY(y));
    const role = info.type === SceneObjectType.role ? (item as BattleSceneRole).getInfo() : null;
    return role?.isHouse || role?.isLeader ? y : this.ui.getViewLogicY(y);
  }
  private depthOf(item: BaseSceneObject): number {
    const { type, deepOffset } = item.getInfo();
    return (
      this.shownY(item) +
      (this._shifts.get(item)?.y ?? 0) +
      (this._advances.get(item) ?? 0) +
      deepOffset -
      (type === SceneObjectType.snare ? GROUND_DEPTH : 0)
    );
  }
  private place(item: BaseSceneObject, container: Node): void {
    const info = item.getInfo();
    const shift = this._shifts.get(item);
    const x = info.viewPos!.x + (shift?.x ?? 0);
    this.ui.updateSceneItemPos(container, x, this.shownY(item) + info.z + (shift?.y ?? 0));
    if (info.type === SceneObjectType.snare)
      container.alpha =
        this.ui.getViewLogicY(info.viewPos!.y) < groundBoundsAt(x, false)[0] ? GATE_OPACITY : 1;
    if (info.type !== SceneObjectType.bullet) return;
    const velocity = info.getVelocity();
    const vx = this.ui.isCampViewExchange ? -velocity.x : velocity.x;
    container.rotation = (Math.atan2(velocity.y, vx) * 180) / Math.PI;
  }

  private collect(): void {
    const objects = this._objects;
    objects.length = 0;
    this._itemModel.getAllItems(objects as never);
    for (const role of this._roleModel.getRoles()) {
      if (role.getInfo().isAlive() || role.getAvatarProxy()) objects.push(role);
    }
    if (this._avatarViews.length === 0) return;
    this._avatarViews = this._avatarViews.filter((view) => containerOf(view));
    objects.push(...this._avatarViews);
  }

  /** Fighters on one spot spread, so that each is seen. */
  private spread(): void {
    const standers = new Map<BaseSceneObject, CrowdMember>();
    for (const item of this._objects) {
      if (item.getInfo().type !== SceneObjectType.role) continue;
      const info = (item as BattleSceneRole).getInfo();
      if (info.isHouse || info.isLeader || !info.isAlive()) continue;
      const fromBelow = info.campId !== ENEMY;
      standers.set(item, { x: info.viewPos!.x, y: this.shownY(item), large: info.isBoss, fromBelow });
    }
    this._crowd.step(standers, groundBoundsAt);
    const advanceOf = createDepthOffset([...standers.values()]);
    this._advances = new Map([...standers].map(([item, stander]) => [item, advanceOf(stander)]));
  }
  private followCrowd(item: BaseSceneObject, share: number): void {
    const to = this._crowd.offsetOf(item);
    const shift = this._shifts.get(item);
    if (!shift) {
      this._shifts.set(item, { ...to });
      return;
    }
    shift.x += (to.x - shift.x) * share;
    shift.y += (to.y - shift.y) * share;
  }

  private onViewTick(): void {
    this.collect();
    const clock = this._clockModel;
    const ahead = clock.getLogicTime() - clock.getViewLogicTime();
    const dt = clock.getViewDeltTime();
    const share = ahead <= 0 ? 1 : dt / (ahead + dt);
    for (const item of this._objects) {
      const info = item.getInfo();
      const to = info.getPosition();
      const view = info.viewPos!;
      view.x += (to.x - view.x) * share;
      view.y += (to.y - view.y) * share;
    }
    const sorts = clock.getLogicTime() !== this._sortedAt;
    this._sortedAt = clock.getLogicTime();
    if (sorts) destroyPendingAvatars();
    if (sorts) this.spread();
    for (const item of this._objects) this.followCrowd(item, share);
    if (sorts) this._objects.sort((a, b) => this.depthOf(a) - this.depthOf(b));
    for (let i = 0; i < this._objects.length; i++) {
      const container = containerOf(this._objects[i]);
      if (!container) continue;
      if (sorts) container.zIndex = i;
      this.place(this._objects[i], container);
    }
  }
}
