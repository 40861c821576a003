// For panels that are built in code instead of `content/screens`, and need a fixed layer.

import { LayerManager } from '../../framework/panels/layerManager';
import { BaseGuiPanel } from './panelBases';

/** Base of views that add themselves to a fixed layer. */
abstract class LayerView extends BaseGuiPanel {
  override onAddPanel(): void {
    LayerManager.instance.get2dLayerByType(this.layerType).addChild(this.getContent());
  }
  override onRemovePanel(): void {
    this.getContent().removeFromParent();
  }
}

export class BaseBattleGuiView extends LayerView {
  override initSetting(): void {
    this.layerType = 'battle';
  }
}

export class BaseGuiView extends LayerView {
  override initSetting(): void {
    this.layerType = 'lobby';
    this.hasMask = false;
  }
}
