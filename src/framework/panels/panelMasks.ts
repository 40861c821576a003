// Unused so far: for views outside of the panel manager that must keep presses from what lies
// behind them.

import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { LayerManager } from './layerManager';

const MASK_COLOR = '#000000';
const MASK_ALPHA = 0.7;
/** Nothing is seen of it, and it is hit all the same. */
const INVISIBLE_ALPHA = 0.00001;

/** Covers the whole stage, however large it becomes. */
export class PanelMaskBackground extends Node {
  private readonly _mask = this.addChild(new ShapeNode());

  constructor(alpha = MASK_ALPHA) {
    super();
    this.touchEnabled = true;
    this.touchChildren = false;
    this.setGrayMaskAlpha(alpha);
    this.resizeBackground();
    LayerManager.instance.stage.on('resize', this.resizeBackground, this);
  }
  setGrayMaskAlpha(alpha = MASK_ALPHA): void {
    this._mask.alpha = alpha;
  }
  resizeBackground(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.width = logicWidth;
    this.height = logicHeight;
    this._mask.clear().drawRect(0, 0, logicWidth, logicHeight, { color: MASK_COLOR });
  }
  override destroy(): void {
    LayerManager.instance.stage.off('resize', this.resizeBackground, this);
    super.destroy();
  }
}

let sharedGrayMask: PanelMaskBackground | null = null;
let clear: PanelMaskBackground | null = null;
/** A view that is destroyed takes its mask along. */
const aliveOrNull = (mask: PanelMaskBackground | null): PanelMaskBackground | null =>
  mask?.destroyed ? null : mask;
/** One of each for all. */
export const PanelGrayBackground = {
  get grayMask(): PanelMaskBackground {
    return (sharedGrayMask = aliveOrNull(sharedGrayMask) ?? new PanelMaskBackground());
  },
  get transparentMask(): PanelMaskBackground {
    return (clear = aliveOrNull(clear) ?? new PanelMaskBackground(INVISIBLE_ALPHA));
  },
  setGrayMaskAlpha: (alpha = MASK_ALPHA): void => PanelGrayBackground.grayMask.setGrayMaskAlpha(alpha),
};
