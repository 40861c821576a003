import { expect, it } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import { FIELD_SHAKE_TYPE } from '../../../battle/define/viewRequests';
import { BattleViewShakePlugin } from './scenePlugins';

it('a script shakes the whole view, whatever type it names, until it stands still again', () => {
  const root = { x: 0, y: 0 };
  const dispatcher = new AppEventDispatcher();
  const models = { getRootUI: () => root, getBattleMap: () => null };
  new BattleViewShakePlugin({ dispatcher, getModel: () => models } as never).onActive();
  const moved = (shakeType?: number): boolean => {
    dispatcher.fire('UE_shakeSceneEffect', { sourceRole: null, shakeType });
    const places = Array.from({ length: 22 }, () => {
      dispatcher.fire('CE_viewTickEvent');
      return root.x;
    });
    expect(root).toEqual({ x: 0, y: 0 });
    return places.some(Boolean);
  };
  expect([undefined, 0, 1, 2, FIELD_SHAKE_TYPE].map(moved)).toEqual([true, true, true, true, false]);
});
