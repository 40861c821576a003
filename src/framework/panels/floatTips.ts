// Short messages that appear, rest and fade. A newer one pushes the older ones up.

import { BonusWrapper } from '../../base/bonus';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { TextNode } from '../../engine/display/textNode';
import { Ease, Tween } from '../utils/tween';
import { LayerManager } from './layerManager';

const SHOW_MS = 1500;
const GAP = 8;
const FADE_MS = 300;

/** Base of a tip view. It takes its text, moves by itself, and tells when it is over. */
export abstract class FloatTipsContainer extends Node {
  isExpired = false;
  showMs = SHOW_MS;

  abstract reset(text: string): void;

  playAppearMove(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.x = logicWidth / 2;
    // Above the middle: what has just changed is seen.
    this.y = logicHeight * 0.3;
    this.scaleX = this.scaleY = 0.7;
    this.alpha = 0;
    Tween.get(this)
      .to({ scaleX: 1, scaleY: 1, alpha: 1 }, 160, Ease.backOut)
      .wait(this.showMs)
      .to({ alpha: 0, y: this.y - 30 }, FADE_MS, Ease.quadIn)
      .call(() => {
        this.isExpired = true;
      });
  }
}

interface TipStyle {
  color: string;
  size: number;
  stroke: number;
  strokeColor: string;
}

/** The look before the game's own tips are there, and of plain tips. */
class PlainTip extends FloatTipsContainer {
  constructor(private readonly _look: Partial<TipStyle> = {}) {
    super();
  }
  reset(text: string): void {
    const { color = '#ffffff', size = 21, stroke = 4, strokeColor = '#2b1a3c' } = this._look;
    const outline = { width: stroke, color: strokeColor };
    const label = new TextNode({ fontSize: size, weight: 700, color, outline, align: 'center' });
    label.text = text;
    this.width = Math.min(600, label.textWidth + 56);
    this.height = size + 25;
    const { width, height } = this;
    this.addChild(new ShapeNode()).drawRect(
      -width / 2,
      -height / 2,
      width,
      height,
      { color: '#1f1747e0' },
      14,
    );
    label.x = -label.textWidth / 2;
    label.y = -label.textHeight / 2;
    this.addChild(label);
  }
}

const colorText = (color: number): string => `#${(color >>> 0).toString(16).padStart(6, '0').slice(-6)}`;

interface VisibleTip {
  tip: FloatTipsContainer;
  /** Moves the tip up when newer ones come. The tip's own movement goes on inside of it. */
  place: Node;
}

export class FloatTipsManager implements IFrameListener {
  static readonly instance = new FloatTipsManager();
  private _most = 10;
  private _make: () => FloatTipsContainer = () => new PlainTip();
  /** The newest first. */
  private _shown: VisibleTip[] = [];
  private _taken = 0;

  setTipsCount(max: number): void {
    this._most = Math.max(1, max);
  }
  /** Of the seven values only the last is used, a function that makes the tip's view. */
  setCustomTipsCfg(...values: any[]): void {
    const make = values.at(-1);
    if (typeof make === 'function') this._make = make;
  }

  /** Colour as a number, rest in ms, size of the letters, width and colour of their outline. */
  addFloatTips(
    text: string,
    color = 0xffffff,
    duration = SHOW_MS,
    size?: number,
    stroke?: number,
    strokeColor?: string,
  ): void {
    const tip = new PlainTip({ color: colorText(color), size, stroke, strokeColor });
    tip.showMs = duration;
    this.show(tip, text);
  }
  addCustomTips(text: string): void {
    this.show(this._make(), text);
  }
  /** Tells what is missing. */
  itemNotEnough(reward: string): void {
    const items = BonusWrapper.parseFromString(reward, true).getAllBonuses();
    this.addCustomTips(`${items.map((item) => item.material?.name ?? item.bonusKey()).join('、')}不足`);
  }

  onEnterFrame(): void {
    for (const shown of this._shown) if (shown.tip.isExpired) this.remove(shown);
  }

  private show(tip: FloatTipsContainer, text: string): void {
    if (!text) {
      tip.destroy();
      return;
    }
    tip.reset(text);
    const place = LayerManager.instance.get2dLayerByType('tips').addChild(new Node());
    place.addChild(tip);
    this._shown = [{ tip, place }, ...this._shown];
    for (const old of this._shown.slice(this._most)) this.remove(old);
    this.arrange();
    EnterFrameDispatcher.instance.on(this);
    tip.playAppearMove();
  }
  /** Tips stay above something of this height that stands in their place; 0: it has gone. */
  reserveSpace(height: number): void {
    this._taken = height;
    // When there is room again, the tips stay where they are being read.
    if (height > 0) this.arrange();
  }
  private arrange(): void {
    let y = this._taken && -this._taken - GAP;
    for (const each of this._shown) {
      Tween.removeTweens(each.place);
      Tween.get(each.place).to({ y }, 160, Ease.quadOut);
      y -= (each.tip.height || 46) + GAP;
    }
  }

  private remove(shown: VisibleTip): void {
    Tween.removeTweens(shown.tip);
    shown.tip.destroy();
    shown.place.destroy();
    this._shown = this._shown.filter((each) => each !== shown);
    if (this._shown.length === 0) EnterFrameDispatcher.instance.off(this);
  }
}
