import { beforeAll, expect, it } from 'vitest';
import { Node } from '../../engine/display/node';
import { LayerManager } from '../../framework/panels/layerManager';
import { NewbieMaskView } from './newbieMaskView';
import { PanelGrayBackground } from './panelMasks';

const layers = LayerManager.instance;
const { stage } = layers;

beforeAll(() => {
  stage.width = 640;
  stage.height = 1136;
  layers.initLayerManager(['popup', 'newbie'], 1.775, 2.3);
});

it('blocks clicks behind a mask, also after an earlier mask was destroyed with its view', () => {
  const layer = layers.get2dLayerByType('popup');
  // On tall screens, layers begin below the round corners.
  layer.y = 12;
  for (const kind of ['grayMask', 'transparentMask'] as const)
    for (let i = 0; i < 2; i++) {
      const view = layer.addChild(new Node());
      view.addChild(PanelGrayBackground[kind]);
      expect(stage.hitTest(10, 10) === PanelGrayBackground[kind]).toBe(true);
      view.destroy();
    }
});

it('the cutout surrounds its target, whichever corner comes first', () => {
  const holes: number[][] = [];
  const mask = new NewbieMaskView();
  mask.setMaskArenaChangeCallback((...edges) => holes.push(edges));
  const target = Object.assign(new Node(), { x: 50, y: 60, width: 100, height: 40 });
  const box = { x: 50, y: 60, width: 100, height: 40 };
  for (const bound of [target, box]) {
    mask.bindTargetDisplayObjectMask(0, bound, -10, -10, 10, 10);
    mask.bindTargetDisplayObjectMask(1, bound, 100, 40, 0, 0);
  }
  const [outside, inside] = [
    [40, 50, 160, 110],
    [50, 60, 150, 100],
  ];
  expect(holes).toEqual([outside, inside, outside, inside]);
  expect([mask.checkMaskPos(50, 60), mask.checkMaskPos(49, 60)]).toEqual([true, false]);
  mask.destroy();
});
