import { expect, it } from 'vitest';
import { BattleDispatcher } from '../../battle/core/scene/battleDispatcher';
import { Node } from '../../engine/display/node';
import { LayerManager } from '../../framework/panels/layerManager';
import { ImageAvatar } from './avatar/otherKinds/tweenAvatar';
import { BATTLE_AREA, UIModel } from './uiModel';

const onField = (dispatcher = new BattleDispatcher()): UIModel => {
  const layers = LayerManager.instance;
  layers.stage.width = 640;
  layers.stage.height = 1136;
  layers.initLayerManager(['battle'], 1.775, 2.3);
  const ui = new UIModel();
  ui._setInfo({ dispatcher } as never);
  ui.init({ uiParent: new Node() } as never);
  return ui;
};

it('a place that is pressed on the screen is the one that is seen there, also where the field is flattened', () => {
  const ui = onField();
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

it('goes into the background and comes back, and keeps what stands on the field by itself once', () => {
  const dispatcher = new BattleDispatcher();
  const ui = onField(dispatcher);
  const heard: unknown[] = [];
  dispatcher.on('UE_enterBackground', ({ data }) => void heard.push(data.isBack));
  dispatcher.on('UE_addSceneEffect', ({ data }) => void heard.push(data.x));
  dispatcher.on('UE_removeSceneEffect', () => void heard.push('gone'));
  const seen = [false, true, true, false].map((isBack) => {
    ui.switchBackground(isBack);
    return ui.getRootUI().parent !== null;
  });
  expect([seen, heard.splice(0)]).toEqual([
    [true, false, false, true],
    [true, false],
  ]);

  const [effect, other] = [new ImageAvatar(), new ImageAvatar()];
  for (const x of [5, 6]) ui.addEffectToScene(effect, BATTLE_AREA, x, 0);
  ui.removeEffectFromScene(other);
  expect(heard).toEqual([5]);
  ui.dispose();
  expect(effect.hasDisposed()).toBe(true);
});
