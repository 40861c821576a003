// Optional behaviour of panels: closing by a click outside, and the opening animation.

import type { Node } from '../../engine/display/node';
import { type PointerData, PointerType } from '../../engine/display/pointer';
import { Ease, Tween } from '../utils/tween';
import { LayerManager } from './layerManager';
import { PanelManager } from './panelManager';

export interface DecoratedPanel {
  getContent(): Node | null;
  /** Closes the panel. */
  closeMe?(): void;
  /** Closes a message dialog, which has no `closeMe`. */
  close?(): void;
}

export const OpenAnimationEvent = {
  OPEN_START: 'DecoratorEvent_PanelOpenEffectStart',
  OPEN_COMPLETE: 'DecoratorEvent_PanelOpenEffectComplete',
} as const;

declare module '../../engine/display/nodeEvents' {
  interface NodeEvents extends Record<(typeof OpenAnimationEvent)[keyof typeof OpenAnimationEvent], null> {}
}

/** Base class for optional behaviour of panels. */
export class PanelDecoratorBase {
  protected _panel!: DecoratedPanel;

  bindPanel(panel: DecoratedPanel): void {
    this._panel = panel;
  }
  onInited(): void {}
  onShow(): void {}
  /** Called after the panel was added to its layer. */
  addPanelFinished(): void {}
  /** Called when the decorator is removed from the panel, or disposed with it. */
  onDispose(): void {}
  /** Called when the panel is disposed. */
  dispose(): void {
    this.onDispose();
  }

  protected closePanel(): void {
    if (this._panel.closeMe) this._panel.closeMe();
    else this._panel.close?.();
  }
}

/** Clicks that start sooner after opening are ignored, because they were meant for what is below the panel. */
const CLICK_IGNORE_MS = 200;

/** Closes the panel when a click starts and ends outside it, anywhere on the stage. Covered panels stay open. */
export class ClickOutPanelCloseDecorator extends PanelDecoratorBase {
  /** Whether the current press started outside the panel, and hasn't ended inside. */
  protected _isPressOutside = false;
  private _openedAt = 0;

  /** `_onBeforeClose` can return false to keep the panel open. */
  constructor(private readonly _onBeforeClose: (() => unknown) | null = null) {
    super();
  }

  override addPanelFinished(): void {
    // Ignore the click that opened the panel, which hasn't reached the stage yet.
    this._isPressOutside = false;
    this._openedAt = performance.now();
    const { stage } = LayerManager.instance;
    stage.on(PointerType.DOWN, this.onDown, this);
    stage.on(PointerType.UP, this.onUp, this);
    stage.on(PointerType.CLICK, this.onClick, this);
  }
  override onDispose(): void {
    const { stage } = LayerManager.instance;
    stage.off(PointerType.DOWN, this.onDown, this);
    stage.off(PointerType.UP, this.onUp, this);
    stage.off(PointerType.CLICK, this.onClick, this);
  }

  /** Returns true for clicks that don't close the panel. */
  protected isIgnored(_target: Node): boolean {
    return false;
  }

  private isOutside(target: Node | null): boolean {
    const content = this._panel.getContent();
    if (!target || !content || target.testAncestors(content)) return false;
    return !this.isIgnored(target) && !PanelManager.instance.isCovered(content);
  }
  protected onDown(event: { data: PointerData }): void {
    const isTooEarly = performance.now() - this._openedAt < CLICK_IGNORE_MS;
    this._isPressOutside = !isTooEarly && this.isOutside(event.data.target);
  }
  /** Checks the end of a drag, because the click only reports the node that contains both its start and its end. */
  private onUp(event: { data: PointerData }): void {
    if (!this.isOutside(event.data.target)) this._isPressOutside = false;
  }
  private onClick(event: { data: PointerData }): void {
    if (!this._isPressOutside || !this.isOutside(event.data.target)) return;
    this._isPressOutside = false;
    if (this._onBeforeClose?.() !== false) this.closePanel();
  }
}

/** Closes the panel only on clicks within its own layer. A closed panel is in no layer, so that it ignores all. */
export class ClickOutPanelInLayerCloseDecorator extends ClickOutPanelCloseDecorator {
  protected override isIgnored(target: Node): boolean {
    const layer = this._panel.getContent()?.parent ?? null;
    return !target.testAncestors(layer);
  }
}

const START_SCALE = 0.3;
/** Scales of the opening animation, and the number of frames to reach each. The panel overshoots, then settles. */
const BOUNCE_KEYFRAMES = [
  { scale: 1.02, frames: 5 },
  { scale: 1, frames: 1 },
  { scale: 0.98, frames: 1 },
  { scale: 0.99, frames: 1 },
  { scale: 1, frames: 1 },
];
/** 30 frames per second. */
const FRAME_MS = 33.33;

/** Opening animation of panels. */
export class DefaultPanelOpenEffectDecorator extends PanelDecoratorBase {
  /** Ends the animation immediately, so that the next one starts from the panel's final position. */
  private _finishAnimation: (() => void) | null = null;

  override addPanelFinished(): void {
    const content = this._panel.getContent();
    if (!content) return;
    const bounds = content.getStageRect();
    const { x, y } = content;
    const centerX = bounds.width / 2;
    const centerY = bounds.height / 2;
    const state = { scale: START_SCALE };
    const applyScale = (): void => {
      if (content.destroyed) return;
      content.scaleX = state.scale;
      content.scaleY = state.scale;
      content.x = x + centerX * (1 - state.scale);
      content.y = y + centerY * (1 - state.scale);
    };
    content.fire(OpenAnimationEvent.OPEN_START);
    applyScale();
    content.alpha = 0;
    Tween.get(content).to({ alpha: 1 }, BOUNCE_KEYFRAMES[0].frames * FRAME_MS);
    const bounceTween = Tween.get(state);
    for (const { scale, frames } of BOUNCE_KEYFRAMES)
      bounceTween.to({ scale }, frames * FRAME_MS, Ease.linear, applyScale);
    bounceTween.call(() => {
      this._finishAnimation = null;
      if (!content.destroyed) content.fire(OpenAnimationEvent.OPEN_COMPLETE);
    });
    this._finishAnimation = () => {
      Tween.removeTweens(content);
      Tween.removeTweens(state);
      state.scale = 1;
      applyScale();
      content.alpha = 1;
    };
  }
  override onDispose(): void {
    this._finishAnimation?.();
    this._finishAnimation = null;
  }
}

// All below is unused so far, meant for panels with a custom background above the manager's mask.
export class DynamicPanelBgDecorator extends PanelDecoratorBase {
  protected background: Node | null = null;

  override addPanelFinished(): void {
    const content = this._panel.getContent();
    if (this.background && content?.parent) {
      content.parent.addChildAt(this.background, content.parent.getChildIndex(content));
    }
  }
  override onDispose(): void {
    this.background?.destroy();
    this.background = null;
  }
}
