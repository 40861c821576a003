// For views outside the panel manager that must block clicks on what is behind them.

import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { LayerManager } from '../../framework/panels/layerManager';

const MASK_COLOR = '#000000';
const MASK_ALPHA = 0.7;
/** Invisible, but still receives clicks. */
const INVISIBLE_ALPHA = 0.00001;

/** Dark or transparent layer behind a dialog. Covers the whole stage, also after it was resized. */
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
    LayerManager.instance.drawBackdrop(this._mask, MASK_COLOR);
  }
  override destroy(): void {
    LayerManager.instance.stage.off('resize', this.resizeBackground, this);
    super.destroy();
  }
}

let sharedGrayMask: PanelMaskBackground | null = null;
let sharedTransparentMask: PanelMaskBackground | null = null;
/** Shared masks. Each is recreated after it was destroyed together with the view that contained it. */
export const PanelGrayBackground = {
  get grayMask(): PanelMaskBackground {
    if (!sharedGrayMask || sharedGrayMask.destroyed) sharedGrayMask = new PanelMaskBackground();
    return sharedGrayMask;
  },
  get transparentMask(): PanelMaskBackground {
    if (!sharedTransparentMask || sharedTransparentMask.destroyed)
      sharedTransparentMask = new PanelMaskBackground(INVISIBLE_ALPHA);
    return sharedTransparentMask;
  },
  setGrayMaskAlpha: (alpha = MASK_ALPHA): void => PanelGrayBackground.grayMask.setGrayMaskAlpha(alpha),
};
