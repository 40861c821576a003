// For further effects above all screens: a ring of light at each tap, items that drop and fly to a target, and notices
// during battles. To activate one, add it to the list in `LobbyService`.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { Node, type XYLike } from '../../engine/display/node';
import { type PointerData, PointerType } from '../../engine/display/pointer';
import { LayerManager } from '../../framework/panels/layerManager';
import { MusicConst } from '../../framework/sounds/musicConst';
import { Tween } from '../../framework/utils/tween';
import { serviceOf } from '../../game/registry/serviceMgr';
import type { ItemDrop, OverlayEffect } from '../../game/services/lobby/lobbyService';
import { NoticeTicker } from '../../game/services/lobby/noticeTicker';
import { getMediumIcon } from '../../game/utils/materials';
import { ImageContainer } from './imageContainer';
import { MovieClipEffect } from './movieClipEffect';

const RING_ANIMATION = 'res/ani/mc/zhanjijihuo/zhanjijihuo_tex.json';
const RING_FPS = 30;
const RING_RADIUS = 70;
const RING_INTERVAL_MS = 50;

/** Shows a ring of light at each tap. */
export class LobbyClickStageEffectNavigator implements OverlayEffect {
  private readonly _layer = new Node();
  private readonly _rings: MovieClipEffect[] = [];
  private _lastTime = Number.NEGATIVE_INFINITY;

  init(): void {
    this._layer.touchChildren = false;
    LayerManager.instance.get2dLayerByType('aboveNewbie').addChild(this._layer);
    LayerManager.instance.stage.on(PointerType.UP, this.onUp, this);
  }
  private onUp({ data }: AppEvent<PointerData>): void {
    const now = getTimer();
    if (now - this._lastTime <= RING_INTERVAL_MS) return;
    this._lastTime = now;
    // Hidden rings have finished, and are reused.
    const ring = this._rings.find(({ visible }) => !visible) ?? this.addRing();
    const { x, y } = this._layer.globalToLocalEx(data.stageX, data.stageY);
    ring.x = x;
    ring.y = y;
    ring.rotation = Math.random() * 360;
    ring.play();
    MusicConst.playSound(MusicConst.getMusicPath('click'));
  }
  private addRing(): MovieClipEffect {
    const ring = this._layer.addChild(new MovieClipEffect('', '', /* center */ false, RING_ANIMATION));
    ring.anchorOffsetX = ring.anchorOffsetY = RING_RADIUS;
    ring.frameRate = RING_FPS;
    this._rings.push(ring);
    return ring;
  }
  dispose(): void {
    LayerManager.instance.stage.off(PointerType.UP, this.onUp, this);
    for (const ring of this._rings.splice(0)) ring.destroy();
    this._layer.destroy();
  }
}

const ITEM_SIZE_PX = 100;
const MAX_OFFSET_PX = { x: 100, y: 50 };
/** Limit per drop, because gold drops come in thousands. */
const MAX_DROPS = 20;
const FLIGHT_DELAY_MS = 1000;
/** Fraction of the remaining distance that an item flies per frame. */
const APPROACH_PER_FRAME = 0.06;
const SCALE_PER_FRAME = 0.98;
const ARRIVAL_DISTANCE_PX = 30;
const randomOffset = (max: number): number => (2 * Math.random() - 1) * max;
const randomBetween = (min: number, max: number): number => min + Math.random() * (max - min);

interface FlyingItem {
  container: Node;
  image: ImageContainer;
  target: XYLike;
  waitedMs: number;
}

/** Drops items onto the lobby. They bounce, and then fly to a target. */
export class LobbyDropItemNavigator implements OverlayEffect, IFrameListener {
  private _items: FlyingItem[] = [];

  init(): void {
    EnterFrameDispatcher.instance.on(this);
    serviceOf('LobbyService').on('LE_DROP_ITEM', this.onDrop, this);
  }
  private onDrop({ data }: AppEvent<ItemDrop[]>): void {
    for (const drop of data) for (let i = 0; i < Math.min(drop.count, MAX_DROPS); i++) this.dropItem(drop);
  }
  private dropItem({ startPoint, endPoint: target, ...kind }: ItemDrop): void {
    const container = LayerManager.instance.get2dLayerByType('lobby').addChild(new Node());
    container.touchChildren = false;
    container.width = container.height = ITEM_SIZE_PX;
    container.x = startPoint.x + randomOffset(MAX_OFFSET_PX.x);
    container.y = startPoint.y + randomOffset(MAX_OFFSET_PX.y);
    const image = container.addChild(new ImageContainer().setSource(getMediumIcon(kind)));
    image.scaleX = image.scaleY = 0.5;
    // Bounces twice, each item with a different rhythm.
    Tween.get(image)
      .to({ y: -30 }, randomBetween(100, 200))
      .to({ y: 0 }, randomBetween(100, 200))
      .to({ y: -20 }, randomBetween(20, 120))
      .to({ y: 0 }, randomBetween(20, 120));
    this._items.push({ container, image, target, waitedMs: 0 });
  }
  onEnterFrame(elapsed: number): void {
    const flyingItems: FlyingItem[] = [];
    for (const item of this._items) {
      if (this.moveItem(item, elapsed)) this.remove(item);
      else flyingItems.push(item);
    }
    this._items = flyingItems;
  }
  /** Returns true if the item has arrived. */
  private moveItem(item: FlyingItem, elapsed: number): boolean {
    const { container, target } = item;
    if (item.waitedMs < FLIGHT_DELAY_MS) {
      item.waitedMs += Math.min(elapsed, FLIGHT_DELAY_MS);
      return false;
    }
    container.x += (target.x - container.x) * APPROACH_PER_FRAME;
    container.y += (target.y - container.y) * APPROACH_PER_FRAME;
    container.scaleX *= SCALE_PER_FRAME;
    container.scaleY *= SCALE_PER_FRAME;
    return Math.hypot(target.x - container.x, target.y - container.y) < ARRIVAL_DISTANCE_PX;
  }
  private remove({ container, image }: FlyingItem): void {
    Tween.removeTweens(image);
    container.destroy();
  }
  dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    serviceOf('LobbyService').off('LE_DROP_ITEM', this.onDrop, this);
    for (const item of this._items.splice(0)) this.remove(item);
  }
}

/** Makes items fly from one point of the lobby to another. */
export const dropItems = (drops: ItemDrop[]): void => serviceOf('LobbyService').fire('LE_DROP_ITEM', drops);

/** Scrolls notices during battles. Has a separate queue, and doesn't wait for other screens to close. */
export class BattleNoticeTicker extends NoticeTicker implements OverlayEffect {
  private readonly _notices: string[] = [];

  constructor() {
    super(() => {});
  }
  /** Doesn't listen to the chat, because this ticker has its own queue. */
  override init(): void {}
  protected override get mustWait(): boolean {
    return false;
  }
  protected override get queuedNotices(): readonly string[] {
    return this._notices;
  }
  protected override removeFirstNotice(): void {
    this._notices.shift();
  }
  add(text: string): void {
    if (!text) return;
    this._notices.push(text);
    if (!this.isShown) this.roll();
  }
}
