import { expect, it, vi } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { DamageReason } from '../../../battle/define/damage/damageRecords';
import { BattleHouseHitPlugin } from './houseHitPlugin';

it('attackers from the same side of the house share a marker, also on the left', () => {
  const dispatcher = new AppEventDispatcher();
  const createProxy = (x: number, y: number) => ({ getContainer: () => ({ x, y }) });
  const attackers = [createProxy(-90, -16), createProxy(-90, 4), createProxy(90, -6)];
  const models = {
    isHelperEnabled: true,
    getRoleByIdIgnoreAlive: (id: number) => ({ getAvatarProxy: () => attackers[id] }),
  };
  const plugin = new BattleHouseHitPlugin({ dispatcher, getModel: () => models } as never);
  const playOnce = vi.spyOn(plugin as never as { playOnce(): void }, 'playOnce').mockReturnValue();
  plugin.onActive();
  const targetRole = {
    getInfo: () => ({ isHouse: true, campId: PLAYER_CAMP }),
    getAvatarProxy: () => createProxy(0, 0),
  };
  const markerCounts = attackers.map((_, sourceRoleId) => {
    dispatcher.dispatchEventWith('RE_roleDamage', { reason: DamageReason.skill, targetRole, sourceRoleId });
    return playOnce.mock.calls.length;
  });
  expect(markerCounts).toEqual([1, 1, 2]);
});
