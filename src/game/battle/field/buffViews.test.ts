import { expect, it, vi } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import { BattleRoleAvatarBuildUtil } from '../../../battle/define/avatar/avatarProxyFactory';
import { BattleBuffTagViewEffectPlugin } from './buffViews';

it('marks a role whenever it bleeds, and only while the battle is visible', () => {
  /** Marks that are on the role, and those that were animated since the last tick. */
  const [shown, animated] = [new Set<object>(), new Set<object>()];
  vi.spyOn(BattleRoleAvatarBuildUtil, 'buildRoleAvatar').mockImplementation(() => {
    const container = {};
    return {
      getContainer: () => container,
      getAnimator: () => ({ resetAnim() {} }),
      tick: () => animated.add(container),
      dispose: () => shown.delete(container),
    } as never;
  });
  const role = {
    getInfo: () => ({ id: 5 }),
    getAvatarProxy: () => ({ addChildToLayer: (_layer: string, mark: object) => shown.add(mark) }),
  };
  let buffs: object[] = [];
  let isAlive = true;
  const ui = { isHelperEnabled: true };
  const models: Record<string, object> = {
    uiModel: ui,
    buffModel: { getRoleTagBuffList: () => buffs },
    clockModel: { getViewDeltTime: () => 16 },
    roleModel: {
      getAliveRoleById: () => (isAlive ? role : null),
      aliveRoles: () => (isAlive ? [role] : []),
    },
  };
  const dispatcher = new AppEventDispatcher();
  const battleScene = { enterBattleParam: { enterParam: {} } };
  const getModel = (name: string) => models[name];
  const plugin = new BattleBuffTagViewEffectPlugin({ dispatcher, getModel, battleScene } as never);
  plugin.onActive();
  const countMarks = (): number[] => {
    animated.clear();
    for (const event of ['CE_tickEvent', 'CE_viewTickEvent']) dispatcher.dispatchEventWith(event);
    return [shown.size, animated.size];
  };
  const [none, one] = [
    [0, 0],
    [1, 1],
  ];
  expect(countMarks()).toEqual(none);
  for (const _twice of [1, 2]) {
    buffs = [{}, {}];
    expect([countMarks(), countMarks()]).toEqual([one, one]);
    buffs = [];
    expect(countMarks()).toEqual(none);
  }
  buffs = [{}];
  ui.isHelperEnabled = false;
  expect(countMarks()).toEqual(none);
  ui.isHelperEnabled = true;
  expect(countMarks()).toEqual(one);
  isAlive = false;
  expect(countMarks()).toEqual(none);
  isAlive = true;
  countMarks();
  plugin.dispose();
  expect(shown.size).toBe(0);
});
