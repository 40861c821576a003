import { expect, it } from 'vitest';
import { PointerType } from '../../engine/display/pointer';
import { UIComponent } from '../../engine/ui/uiComponent';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { SystemCommonPanel } from './systemPanels';

it.each([
  ['btn_confirm', 'confirmed'],
  ['btn_cancel', 'cancelled'],
  ['btn_close', 'cancelled'],
])('%s closes the dialog, if its layout has this button', (name, expected) => {
  const log: string[] = [];
  const ui = new UIComponent();
  const button = new UIComponent();
  button.name = name;
  ui.addChild(button);
  LayerManager.instance.initLayerManager(['popup'], 1, 2);
  const layer = LayerManager.instance.get2dLayerByType('popup');
  const panel = new SystemCommonPanel(
    ui,
    () => log.push('confirmed'),
    () => log.push('cancelled'),
    null,
    layer,
  );
  panel.show('');
  button.node.dispatchEventWith(PointerType.CLICK);
  expect([log, PanelManager.instance.panels]).toEqual([[expected], []]);
});
