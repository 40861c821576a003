import { afterEach, expect, test, vi } from 'vitest';
import { ModuleId } from '../data/features';
import { ServiceKit } from '../services/testing/serviceKit';
import { RedPointInitNavigator } from './redPointTree';
import { bindRed } from './typeIds';

afterEach(() => vi.restoreAllMocks());

const NO_RECHARGES = { addRechargeBasicSetting: [], addRechargeSetting: [] };

function badge(type: string, subId?: number) {
  const view = { visible: true };
  bindRed(view, type, subId);
  return view;
}

test('a red leaf lights every button on the way to it, and a service that fails lights none', () => {
  const kit = new ServiceKit({ ...NO_RECHARGES, unitUnlockSetting: [{ id: 11, unitType: 6 }] });
  const skills = new Set<number>();
  const castle = kit.fake(ModuleId.Castle, {
    castleMapInfo: { 6: {}, 2: {} },
    getCampSkillIsLevelUp: (row: number) => skills.has(row),
  });
  const careers = new Set<number>();
  const cards = kit.fake(ModuleId.BattleRogueSkill, {
    checkJobState: (career: number) => careers.has(career),
  });
  RedPointInitNavigator.init();

  const lobby = badge('LOBBY_BTN_CASTLE');
  const base = badge('CASTLE_CAN_LEVEL_UP_ITEM', 6);
  const pikes = badge('CASTLE_CAN_LEVEL_UP_ITEM', 2);
  expect([lobby, base, pikes, badge('SHOP'), badge('GEM_MERGE')].map((view) => view.visible)).toEqual(
    Array(5).fill(false),
  );

  skills.add(11);
  castle.fire('CASTLE_INFO_UPGRADE');
  careers.add(2);
  cards.fire('BattleRogueSkill_UPDATA_INFO');
  expect([lobby.visible, base.visible, pikes.visible]).toEqual([true, true, true]);
  skills.clear();
  castle.fire('CASTLE_INFO_UPGRADE');
  expect([lobby.visible, base.visible, pikes.visible]).toEqual([true, false, true]);
  careers.clear();
  cards.fire('BattleRogueSkill_UPDATA_INFO');
  expect(lobby.visible).toBe(false);
});
