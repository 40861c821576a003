import { expect, it } from 'vitest';
import { Node } from '../../engine/display/node';
import { LayerManager } from '../../framework/panels/layerManager';
import { UIModel } from './uiModel';

it('a place that is pressed on the screen is the one that is seen there, also where the field is flattened', () => {
  const layers = LayerManager.instance;
  layers.stage.width = 640;
  layers.stage.height = 1136;
  layers.initLayerManager(['battle'], 1.775, 2.3);
  const ui = new UIModel();
  ui.init({ uiParent: new Node() } as never);
  const { x, y } = ui.getSceneUI();
  expect([x, y]).toEqual([27, 49]);
  for (const at of [40, 100, 400, 800, 880]) {
    const shown = ui.getViewLogicY(at);
    expect(ui.globalToLogicPos(x + 100, y + shown).y).toBeCloseTo(at);
    // Clear of the title and of the buttons for tactics.
    expect(shown).toBeGreaterThan(90);
    expect(shown).toBeLessThan(800);
  }
});
