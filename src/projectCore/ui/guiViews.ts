// Unused so far: for panels that are built in code, not in `content/screens`, and stand on a layer
// of their own.

import { LayerManager } from '../../framework/panels/layerManager';
import { BaseGuiPanel } from '../../framework/panels/panelBases';

/** Views that stand on a layer of their own choice, whatever panel asks for them. */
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
    this.needGray = false;
  }
}
