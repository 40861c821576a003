import { expect, it } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import { FIELD_SHAKE_TYPE } from '../../../battle/define/viewRequests';
import { BattleViewShakePlugin } from './scenePlugins';

it('scripts shake the whole view with any type but that of the battlefield, and it returns to its position', () => {
  const root = { x: 0, y: 0 };
  const dispatcher = new AppEventDispatcher();
  const models = { getRootUI: () => root, getBattleMap: () => null };
  new BattleViewShakePlugin({ dispatcher, getModel: () => models } as never).onActive();
  const isShaken = (shakeType?: number): boolean => {
    dispatcher.fire('UE_shakeSceneEffect', { sourceRole: null, shakeType });
    const positions = Array.from({ length: 22 }, () => {
      dispatcher.fire('CE_viewTickEvent');
      return root.x;
    });
    expect(root).toEqual({ x: 0, y: 0 });
    return positions.some(Boolean);
  };
  expect([undefined, 0, 1, 2, FIELD_SHAKE_TYPE].map(isShaken)).toEqual([true, true, true, true, false]);
});
