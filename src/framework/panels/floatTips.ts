// Short messages that rise and fade.

import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { TextNode } from '../../engine/display/textNode';
import { BonusWrapper } from '../base/bonus';
import { Ease, Tween } from '../utils/tween';
import { LayerManager } from './layerManager';

/** Base of a tip view: set up with a text, it appears, rests and goes. */
export abstract class FloatTipsContainer extends Node {
  isExpired = false;
  abstract reset(text: string): void;

  /** Takes its place `index` lines above the newest tip. */
  playAppearMove(index: number): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.x = logicWidth / 2;
    Tween.removeTweens(this);
    if (index === 0) {
      this.y = logicHeight * 0.42;
      this.scaleX = this.scaleY = 0.7;
      this.alpha = 0;
      Tween.get(this).to({ scaleX: 1, scaleY: 1, alpha: 1 }, 160, Ease.backOut);
    }
    Tween.get(this).to({ y: logicHeight * 0.42 - index * (this.height + 8) }, 160, Ease.quadOut);
  }
  leave(): void {
    this.isExpired = true;
    Tween.get(this)
      .to({ alpha: 0, y: this.y - 30 }, 250, Ease.quadIn)
      .call(() => this.destroy());
  }
}

/** The look before the game's own tips are there. */
class PlainTip extends FloatTipsContainer {
  constructor(private readonly _color = '#ffffff') {
    super();
  }
  reset(text: string): void {
    const label = new TextNode({
      fontSize: 21,
      weight: 700,
      color: this._color,
      outline: { width: 4, color: '#2b1a3c' },
      align: 'center',
    });
    label.text = text;
    const width = Math.min(600, label.textWidth + 56);
    this.height = 46;
    this.addChild(new ShapeNode()).drawRect(-width / 2, -23, width, 46, { color: '#1f1747e0' }, 14);
    label.x = -label.textWidth / 2;
    label.y = -label.textHeight / 2;
    this.addChild(label);
  }
}

const colorText = (color: number): string => `#${(color >>> 0).toString(16).padStart(6, '0').slice(-6)}`;
const DURATION = 1500;

export class FloatTipsManager {
  static readonly instance = new FloatTipsManager();
  private _most = 10;
  private _make: () => FloatTipsContainer = () => new PlainTip();
  private _tips: FloatTipsContainer[] = [];

  setTipsCount(most: number): void {
    this._most = Math.max(1, most);
  }
  /** Of the seven values only the last is used: it makes the tip view. */
  setCustomTipsCfg(...values: any[]): void {
    const make = values.at(-1);
    if (typeof make === 'function') this._make = make;
  }

  addFloatTips(
    text: string,
    color = 0xffffff,
    duration = DURATION,
    _size?: number,
    _stroke?: number,
    _line?: string,
  ): void {
    this.show(new PlainTip(colorText(color)), text, duration);
  }
  addCustomTips(text: string): void {
    this.show(this._make(), text, DURATION);
  }
  /** Tells what is missing; a game that knows its materials gives the names. */
  nameOf: (materialType: number, materialId: number) => string = (type, id) => `${type}:${id}`;
  itemNotEnough(reward: string): void {
    const items = BonusWrapper.parseFromString(reward, true).getAllBonuses();
    this.addCustomTips(
      `${items.map((item) => this.nameOf(item.materialType, item.materialId)).join('、')}不足`,
    );
  }

  private show(tip: FloatTipsContainer, text: string, duration: number): void {
    if (!text) return;
    tip.reset(text);
    LayerManager.instance.get2dLayerByType('tips').addChild(tip);
    this._tips = [tip, ...this._tips.filter((each) => !each.isExpired && !each.destroyed)];
    for (const old of this._tips.splice(this._most)) old.leave();
    for (const [index, each] of this._tips.entries()) each.playAppearMove(index);
    Tween.get({})
      .wait(duration)
      .call(() => {
        if (!tip.destroyed && !tip.isExpired) tip.leave();
      });
  }
}
