import { BonusWrapper } from '../../base/bonus';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { TextNode } from '../../engine/display/textNode';
import { Ease, Tween } from '../utils/tween';
import { LayerManager } from './layerManager';

const SHOW_MS = 1500;
const TOAST_GAP_PX = 8;
const MAX_WIDTH = 600;
/** Space between the text of a plain toast and its border, on both sides together. */
const PADDING_X = 56;
const PADDING_Y = 25;
/** Distance that a toast rises while it fades out. */
const FADE_RISE_PX = 30;
const FADE_MS = 300;
const MOVE_MS = 160;
/** Height of toasts that don't set their own. */
const DEFAULT_HEIGHT = 46;

/** Base of toast views. `isExpired` becomes true at the end of the animation. */
export abstract class FloatTipsContainer extends Node {
  isExpired = false;
  displayMs = SHOW_MS;

  /** Creates the content. Called once, before the toast is shown. */
  abstract reset(text: string): void;

  playAppearMove(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.x = logicWidth / 2;
    // Above the centre, so that the toast doesn't cover what has changed.
    this.y = logicHeight * 0.3;
    this.scaleX = this.scaleY = 0.7;
    this.alpha = 0;
    Tween.get<FloatTipsContainer>(this)
      .to({ scaleX: 1, scaleY: 1, alpha: 1 }, MOVE_MS, Ease.backOut)
      .wait(this.displayMs)
      .to({ alpha: 0, y: this.y - FADE_RISE_PX }, FADE_MS, Ease.quadIn)
      .call(() => {
        this.isExpired = true;
      });
  }
}

interface ToastStyle {
  color: string;
  size: number;
  stroke: number;
  strokeColor: string;
}

/** Default toast. The game replaces it with its own design. */
class PlainToast extends FloatTipsContainer {
  constructor(private readonly _style: Partial<ToastStyle> = {}) {
    super();
  }
  reset(text: string): void {
    const { color = '#ffffff', size = 21, stroke = 4, strokeColor = '#2b1a3c' } = this._style;
    const outline = { width: stroke, color: strokeColor };
    const label = new TextNode({ fontSize: size, weight: 700, color, outline, align: 'center' });
    label.text = text;
    this.width = Math.min(MAX_WIDTH, label.textWidth + PADDING_X);
    this.height = size + PADDING_Y;
    const { width, height } = this;
    this.addChild(new ShapeNode()).drawRect(
      -width / 2,
      -height / 2,
      width,
      height,
      { color: '#1f1747e0' },
      /* radius */ 14,
    );
    label.x = -label.textWidth / 2;
    label.y = -label.textHeight / 2;
    this.addChild(label);
  }
}

/** Converts 0xffa294 to "#ffa294". */
const toCssColor = (color: number): string => `#${(color >>> 0).toString(16).padStart(6, '0').slice(-6)}`;

interface VisibleToast {
  toast: FloatTipsContainer;
  /** Moves up when newer toasts appear, while the toast inside runs its own animation. */
  container: Node;
}

/** Short messages that appear, stay and fade out. New ones push the older ones up. */
export class FloatTipsManager implements IFrameListener {
  static readonly instance = new FloatTipsManager();
  private _maxToasts = 10;
  private _createToast: () => FloatTipsContainer = () => new PlainToast();
  /** Newest first. */
  private _visibleToasts: VisibleToast[] = [];

  setTipsCount(max: number): void {
    this._maxToasts = Math.max(1, max);
  }
  /** Sets the function that creates toast views, which is the last of the seven parameters. The others are unused. */
  setCustomTipsCfg(...values: [...unused: unknown[], createToast: () => FloatTipsContainer]): void {
    this._createToast = values.at(-1) as () => FloatTipsContainer;
  }

  /** Shows a plain toast for `duration` ms. `size` is the font size, and `stroke` the outline width. */
  addFloatTips(
    text: string,
    color = 0xffffff,
    duration = SHOW_MS,
    size?: number,
    stroke?: number,
    strokeColor?: string,
  ): void {
    const toast = new PlainToast({ color: toCssColor(color), size, stroke, strokeColor });
    toast.displayMs = duration;
    this.show(toast, text);
  }
  addCustomTips(text: string): void {
    this.show(this._createToast(), text);
  }
  /** Shows which items are missing. */
  itemNotEnough(reward: string): void {
    const items = BonusWrapper.parseOrEmpty(reward).getAllBonuses();
    const names = items.map((item) => item.material?.name ?? item.bonusKey());
    this.addCustomTips(`${names.join('、')}不足`);
  }

  onEnterFrame(): void {
    for (const visibleToast of this._visibleToasts)
      if (visibleToast.toast.isExpired) this.remove(visibleToast);
  }

  private show(toast: FloatTipsContainer, text: string): void {
    if (!text) {
      toast.destroy();
      return;
    }
    toast.reset(text);
    const container = LayerManager.instance.get2dLayerByType('tips').addChild(new Node());
    container.addChild(toast);
    this._visibleToasts = [{ toast, container }, ...this._visibleToasts];
    for (const visibleToast of this._visibleToasts.slice(this._maxToasts)) this.remove(visibleToast);
    this.updatePositions();
    EnterFrameDispatcher.instance.on(this);
    toast.playAppearMove();
  }
  private updatePositions(): void {
    let y = 0;
    for (const visibleToast of this._visibleToasts) {
      Tween.removeTweens(visibleToast.container);
      Tween.get(visibleToast.container).to({ y }, MOVE_MS, Ease.quadOut);
      y -= (visibleToast.toast.height || DEFAULT_HEIGHT) + TOAST_GAP_PX;
    }
  }

  private remove(visibleToast: VisibleToast): void {
    for (const node of [visibleToast.toast, visibleToast.container]) {
      Tween.removeTweens(node);
      node.destroy();
    }
    this._visibleToasts = this._visibleToasts.filter((other) => other !== visibleToast);
    if (this._visibleToasts.length === 0) EnterFrameDispatcher.instance.off(this);
  }
}
