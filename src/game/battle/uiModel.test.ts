import { expect, it } from 'vitest';
import { BattleDispatcher } from '../../battle/core/scene/battleDispatcher';
import { Node } from '../../engine/display/node';
import { LayerManager } from '../../framework/panels/layerManager';
import { ImageAvatar } from '../../unshipped/battle/tweenAvatar';
import { BATTLE_AREA, UIModel } from './uiModel';

const createUIModel = (dispatcher = new BattleDispatcher()): UIModel => {
  const layers = LayerManager.instance;
  layers.stage.width = 640;
  layers.stage.height = 1136;
  layers.initLayerManager(['battle'], 1.775, 2.3);
  const ui = new UIModel();
  ui._setInfo({ dispatcher } as never);
  ui.init({ uiParent: new Node() } as never);
  return ui;
};

it('converts screen positions to the displayed positions, also where the battlefield is compressed', () => {
  const ui = createUIModel();
  const { x, y } = ui.getSceneUI();
  expect([x, y]).toEqual([27, 49]);
  for (const fieldY of [40, 100, 400, 800, 880]) {
    const viewY = ui.toDisplayY(fieldY);
    expect(ui.globalToLogicPos(x + 100, y + viewY).y).toBeCloseTo(fieldY);
    // Clear of the title and of the buttons for tactics.
    expect(viewY).toBeGreaterThan(90);
    expect(viewY).toBeLessThan(800);
  }
});

it('switches to the background and back, and adds each effect only once', () => {
  const dispatcher = new BattleDispatcher();
  const ui = createUIModel(dispatcher);
  const events: unknown[] = [];
  dispatcher.on('UE_enterBackground', ({ data }) => void events.push(data.isBack));
  dispatcher.on('UE_addSceneEffect', ({ data }) => void events.push(data.x));
  dispatcher.on('UE_removeSceneEffect', () => void events.push('gone'));
  const visible = [false, true, true, false].map((isBack) => {
    ui.switchBackground(isBack);
    return ui.getRootUI().parent !== null;
  });
  expect([visible, events.splice(0)]).toEqual([
    [true, false, false, true],
    [true, false],
  ]);

  const [effect, other] = [new ImageAvatar(), new ImageAvatar()];
  for (const x of [5, 6]) ui.addEffectToScene(effect, BATTLE_AREA, x, 0);
  ui.removeEffectFromScene(other);
  expect(events).toEqual([5]);
  ui.dispose();
  expect(effect.hasDisposed()).toBe(true);
});
