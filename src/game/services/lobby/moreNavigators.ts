// Unused so far: for more that goes on over all screens. There are a ring of light under each tap,
// won items that hop out of a place and fly to another, and news that roll over battles. One of them begins with its
// line in the list of `LobbyService`.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { IFrameListener } from '../../../base/frameListener';
import { getTimer } from '../../../base/getTimer';
import { Node, type XYLike } from '../../../engine/display/node';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import { LayerManager } from '../../../framework/panels/layerManager';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { Tween } from '../../../framework/utils/tween';
import { ImageContainer } from '../../../projectCore/ui/imageContainer';
import { MovieClipEffect } from '../../../projectCore/ui/movieClipEffect';
import { serviceOf } from '../../framework/serviceMgr';
import { middleIcon } from '../../utils/materials';
import type { ItemDrop, LobbyNavigator } from './lobbyService';
import { NoticeTicker } from './noticeTicker';

const RING = 'res/ani/mc/zhanjijihuo/zhanjijihuo_tex.json';
const RING_RATE = 30;
const RING_RADIUS = 70;
const RING_GAP_MS = 50;

export class LobbyClickStageEffectNavigator implements LobbyNavigator {
  private readonly _layer = new Node();
  private readonly _rings: MovieClipEffect[] = [];
  private _last = Number.NEGATIVE_INFINITY;

  init(): void {
    this._layer.touchChildren = false;
    LayerManager.instance.get2dLayerByType('aboveNewbie').addChild(this._layer);
    LayerManager.instance.stage.on(PointerType.UP, this.onUp, this);
  }
  private onUp({ data }: AppEvent<PointerData>): void {
    const now = getTimer();
    if (now - this._last <= RING_GAP_MS) return;
    this._last = now;
    // A ring that has ended is hidden, and can be used again.
    const ring = this._rings.find(({ visible }) => !visible) ?? this.addRing();
    const { x, y } = this._layer.globalToLocalEx(data.stageX, data.stageY);
    ring.x = x;
    ring.y = y;
    ring.rotation = Math.random() * 360;
    ring.play();
    MusicConst.playSound(MusicConst.getMusicPath('click'));
  }
  private addRing(): MovieClipEffect {
    const ring = this._layer.addChild(new MovieClipEffect('', '', false, RING));
    ring.anchorOffsetX = ring.anchorOffsetY = RING_RADIUS;
    ring.frameRate = RING_RATE;
    this._rings.push(ring);
    return ring;
  }
  dispose(): void {
    LayerManager.instance.stage.off(PointerType.UP, this.onUp, this);
    for (const ring of this._rings.splice(0)) ring.destroy();
    this._layer.destroy();
  }
}

const SIZE = 100;
const SCATTER = { x: 100, y: 50 };
/** At most so many items of a kind are shown, since gold comes by the thousand. */
const MAX_DROPS = 20;
const PAUSE_MS = 1000;
/** The share of its remaining way that an item flies in each frame. */
const SPEED = 0.06;
const SHRINK = 0.98;
const ARRIVAL_DISTANCE = 30;
const randomOffset = (max: number): number => (2 * Math.random() - 1) * max;
const randomBetween = (min: number, max: number): number => min + Math.random() * (max - min);

interface Flying {
  box: Node;
  image: ImageContainer;
  end: XYLike;
  waited: number;
}

export class LobbyDropItemNavigator implements LobbyNavigator, IFrameListener {
  private _flying: Flying[] = [];

  init(): void {
    EnterFrameDispatcher.instance.on(this);
    serviceOf('LobbyService').on('LE_DROP_ITEM', this.onDrop, this);
  }
  private onDrop({ data }: AppEvent<ItemDrop[]>): void {
    for (const drop of data) for (let i = 0; i < Math.min(drop.count, MAX_DROPS); i++) this.drop(drop);
  }
  private drop({ startPoint, endPoint: end, ...kind }: ItemDrop): void {
    const box = LayerManager.instance.get2dLayerByType('lobby').addChild(new Node());
    box.touchChildren = false;
    box.width = box.height = SIZE;
    box.x = startPoint.x + randomOffset(SCATTER.x);
    box.y = startPoint.y + randomOffset(SCATTER.y);
    const image = box.addChild(new ImageContainer().setSource(middleIcon(kind)));
    image.scaleX = image.scaleY = 0.5;
    Tween.get(image)
      .to({ y: -30 }, randomBetween(100, 200))
      .to({ y: 0 }, randomBetween(100, 200))
      .to({ y: -20 }, randomBetween(20, 120))
      .to({ y: 0 }, randomBetween(20, 120));
    this._flying.push({ box, image, end, waited: 0 });
  }
  onEnterFrame(elapsed: number): void {
    this._flying = this._flying.filter((item) => {
      const { box, end } = item;
      if (item.waited < PAUSE_MS) {
        item.waited += Math.min(elapsed, PAUSE_MS);
        return true;
      }
      box.x += (end.x - box.x) * SPEED;
      box.y += (end.y - box.y) * SPEED;
      box.scaleX *= SHRINK;
      box.scaleY *= SHRINK;
      const isThere = Math.hypot(end.x - box.x, end.y - box.y) < ARRIVAL_DISTANCE;
      if (isThere) this.remove(item);
      return !isThere;
    });
  }
  private remove({ box, image }: Flying): void {
    Tween.removeTweens(image);
    box.destroy();
  }
  dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    serviceOf('LobbyService').off('LE_DROP_ITEM', this.onDrop, this);
    for (const item of this._flying.splice(0)) this.remove(item);
  }
}

/** Lets items fly from one place of the lobby to another. */
export const dropItems = (drops: ItemDrop[]): void => serviceOf('LobbyService').fire('LE_DROP_ITEM', drops);

/** News that roll over battles. They wait for no other screen, and have a list of their own. */
export class BattleNoticeNavigator extends NoticeTicker implements LobbyNavigator {
  private readonly _texts: string[] = [];

  constructor() {
    super(() => {});
  }
  override init(): void {}
  protected override get mustWait(): boolean {
    return false;
  }
  protected override get texts(): readonly string[] {
    return this._texts;
  }
  protected override dropFirst(): void {
    this._texts.shift();
  }
  add(text: string): void {
    if (!text) return;
    this._texts.push(text);
    if (!this.isShown) this.roll();
  }
}
