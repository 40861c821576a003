import { expect, it } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import { FIELD_SHAKE_TYPE } from '../../../battle/define/viewRequests';
import { LayerManager } from '../../../framework/panels/layerManager';
import { BattleViewShakePlugin } from './scenePlugins';

it('scripts shake the whole view with any type but that of the battlefield, and the background covers its edges', () => {
  const root = { x: 0, y: 0 };
  const map = { x: 0, y: 0, scaleX: 1, scaleY: 1 };
  const { logicWidth, logicHeight } = LayerManager.instance;
  const coversView = (): boolean => {
    const [left, top] = [root.x + map.x, root.y + map.y];
    const [right, bottom] = [left + logicWidth * map.scaleX, top + logicHeight * map.scaleY];
    return left <= 0 && top <= 0 && right >= logicWidth && bottom >= logicHeight;
  };
  const dispatcher = new AppEventDispatcher();
  const models = { getRootUI: () => root, getBattleMap: () => ({ displayObject: map }) };
  new BattleViewShakePlugin({ dispatcher, getModel: () => models } as never).onActive();
  const isShaken = (shakeType?: number): boolean => {
    dispatcher.dispatchEventWith('UE_shakeSceneEffect', { sourceRole: null, shakeType });
    const positions = Array.from({ length: 22 }, () => {
      dispatcher.dispatchEventWith('CE_viewTickEvent');
      expect(coversView()).toBe(true);
      return root.x;
    });
    // Adding 0 turns -0 into 0.
    expect([root.x, root.y, map.x, map.y, map.scaleX].map((value) => value + 0)).toEqual([0, 0, 0, 0, 1]);
    return positions.some(Boolean);
  };
  expect([undefined, 0, 1, 2, FIELD_SHAKE_TYPE].map(isShaken)).toEqual([true, true, true, true, false]);
});
