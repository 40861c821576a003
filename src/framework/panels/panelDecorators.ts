// Behaviour that any panel can be given: closing by a press beside it, the way it opens.

import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { Ease, Tween } from '../utils/tween';
import { LayerManager } from './layerManager';
import { PanelManager } from './panelManager';

export interface DecoratedPanel {
  getContent(): Node | null;
  closeMe?(): void;
  close?(): void;
}

export const DecoratorEvent = {
  OPEN_START: 'DecoratorEvent_PanelOpenEffectStart',
  OPEN_COMPLETE: 'DecoratorEvent_PanelOpenEffectComplete',
} as const;

export class PanelDecoratorBase {
  protected _panel!: DecoratedPanel;

  bindPanel(panel: DecoratedPanel): void {
    this._panel = panel;
  }
  onInited(): void {}
  onShow(): void {}
  /** The panel is on its layer. */
  addPanelFinished(): void {}
  onDispose(): void {}
  dispose(): void {
    this.onDispose();
  }

  protected closePanel(): void {
    if (this._panel.closeMe) this._panel.closeMe();
    else this._panel.close?.();
  }
}

/** A press that begins sooner was meant for what lies below the panel. */
const TAP_GUARD_MS = 200;

/** Closes the panel when a press begins and ends beside it, anywhere on the stage. Windows below others stay. */
export class ClickOutPanelCloseDecorator extends PanelDecoratorBase {
  private _armed = false;
  private _since = 0;

  /** `before` runs first and may keep the panel open by answering false. */
  constructor(private readonly _before: (() => unknown) | null = null) {
    super();
  }

  override addPanelFinished(): void {
    // The press that opens the panel is still on its way to the stage.
    this._armed = false;
    this._since = performance.now();
    const { stage } = LayerManager.instance;
    stage.on(PointerType.DOWN, this.onDown, this);
    stage.on(PointerType.CLICK, this.onClick, this);
  }
  override onDispose(): void {
    const { stage } = LayerManager.instance;
    stage.off(PointerType.DOWN, this.onDown, this);
    stage.off(PointerType.CLICK, this.onClick, this);
  }

  /** True for a press that doesn't close the panel, wherever it is. */
  protected ignores(_target: Node): boolean {
    return false;
  }

  private outside(target: Node | null): boolean {
    const content = this._panel.getContent();
    if (!target || !content || target.testAncestors(content)) return false;
    return !this.ignores(target) && !PanelManager.instance.isCovered(content);
  }
  private onDown(event: { data: any }): void {
    this._armed = performance.now() - this._since >= TAP_GUARD_MS && this.outside(event.data.target);
  }
  private onClick(event: { data: any }): void {
    if (!this._armed || !this.outside(event.data.target)) return;
    this._armed = false;
    if (this._before?.() !== false) this.closePanel();
  }
}

/** The same, but only for presses within the panel's own layer. */
export class ClickOutPanelInLayerCloseDecorator extends ClickOutPanelCloseDecorator {
  protected override ignores(target: Node): boolean {
    const layer = this._panel.getContent()?.parent ?? null;
    return !target.testAncestors(layer);
  }
}

/** Panels spring up past their size, dip below it and settle. Each scale with its frames, of 30 in a second. */
const START_SCALE = 0.3;
const BOUNCE_KEYFRAMES = [
  [1.02, 5],
  [1, 1],
  [0.98, 1],
  [0.99, 1],
  [1, 1],
];
const FRAME_MS = 33.33;

export class DefaultPanelOpenEffectDecorator extends PanelDecoratorBase {
  /** Ends the motion and leaves the panel at rest: the next one begins from there. */
  private _settle: (() => void) | null = null;

  override addPanelFinished(): void {
    const content = this._panel.getContent();
    if (!content) return;
    const area = content.getStageRect();
    const { x, y } = content;
    const [midX, midY] = [area.width / 2, area.height / 2];
    const state = { scale: START_SCALE };
    const apply = (): void => {
      if (content.destroyed) return;
      content.scaleX = state.scale;
      content.scaleY = state.scale;
      content.x = x + midX * (1 - state.scale);
      content.y = y + midY * (1 - state.scale);
    };
    content.fire(DecoratorEvent.OPEN_START);
    apply();
    content.alpha = 0;
    Tween.get(content).to({ alpha: 1 }, BOUNCE_KEYFRAMES[0][1] * FRAME_MS);
    const spring = Tween.get(state);
    for (const [scale, frames] of BOUNCE_KEYFRAMES)
      spring.to({ scale }, frames * FRAME_MS, Ease.linear, apply);
    spring.call(() => {
      this._settle = null;
      if (!content.destroyed) content.fire(DecoratorEvent.OPEN_COMPLETE);
    });
    this._settle = () => {
      for (const moving of [content, state]) Tween.removeTweens(moving);
      state.scale = 1;
      apply();
      content.alpha = 1;
    };
  }
  override onDispose(): void {
    this._settle?.();
    this._settle = null;
  }
}

// Unused so far: for panels with a background of their own, above the manager's mask.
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
