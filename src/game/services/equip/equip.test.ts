import { afterEach, expect, test, vi } from 'vitest';
import { ServiceKit, type TestTables } from '../testing/serviceKit';
import { EquipService } from './equipService';
import { GemService } from './gemService';
import { GemComparison } from './userGemMaterial';

afterEach(() => vi.restoreAllMocks());

const SLOTS = [1, 2];
const QUALITIES = [1, 2, 3, 4, 5, 6];
const rows = SLOTS.flatMap((type) =>
  QUALITIES.map((quality) => ({ id: type * 10 + quality, type, quality, name: '', des: '', icon: '' })),
);
const tables: TestTables = {
  equipItems: rows,
  gemItems: rows,
  gemBasicSetting: rows,
  gemDefaultSetting: [{ gemCombineCount: 3 }],
  equipSetting: rows.map(({ type, quality }) => ({
    type,
    quality,
    base: `19:${quality * 10}`,
    effectUnit: type === 1 ? '1#2' : '2',
  })),
  equipBasicSetting: SLOTS.map((type) => ({ type, cost1: '1:1', cost2: '2:5', initEquip: type * 10 + 1 })),
  equipLvUpSetting: [
    { level: 1, cost1: 10, cost2: 1 },
    { level: 2, cost1: 20, cost2: 2 },
    { level: 3, cost1: -1, cost2: -1 },
  ],
};
const equipped = (mId: number) => ({ mId, wearState: 1 });

test('a slot keeps its level for any equipment, and strengthens the camps that the equipment names', () => {
  const kit = new ServiceKit(tables, {
    1: { 1: 20 },
    2: { 5: 1 },
    43: {
      1: { equipmentId: 7, equipmentType: 1, equipmentLevel: 2 },
      2: { equipmentId: 8, equipmentType: 2, equipmentLevel: 1 },
    },
    46: { 7: equipped(13), 8: equipped(22), 9: { mId: 14, wearState: 0 } },
  });
  const equips = kit.start(new EquipService());
  expect([1, 2, 3].map((camp) => equips.getAttrByCastleType(camp)[19])).toEqual([60, 80, undefined]);
  // The player can pay for an upgrade from level 1, but not from level 2.
  expect(equips.getBodyEquips().map((equip) => equip.canUpgrade)).toEqual([false, true]);
  expect(equips.haveBetterEquip).toBe(true);
  kit.push(46, 7, { mId: 13, wearState: 0 });
  kit.push(46, 9, equipped(14));
  kit.push(43, 1, { equipmentId: 9, equipmentType: 1, equipmentLevel: 2 });
  expect(equips.getAttrByCastleType(1)).toEqual({ 19: 80 });
  expect(equips.haveBetterEquip).toBe(false);
  kit.push(46, 8, null);
  expect(equips.getBodyEquips(true).map(({ gId }) => gId)).toEqual([9, -1]);
});

test('gems are compared with those in the equipped item', () => {
  const gem = (mId: number, entryId: number, wearFlag = 0) => ({ mId, entryId, wearFlag, count: 1 });
  const kit = new ServiceKit(tables, {
    46: { 7: equipped(13) },
    47: { 1: gem(14, 5, 1), 2: gem(14, 5), 3: gem(15, 5), 4: gem(11, 6), 5: gem(26, 6) },
  });
  kit.start(new EquipService());
  const gems = kit.start(new GemService());
  const compare = (id: number): number => gems.getMyMaterialById(id)!.compare;
  expect([1, 2, 3, 4, 5].map(compare)).toEqual([
    GemComparison.INSERTED,
    GemComparison.NOT_BETTER,
    GemComparison.BETTER,
    GemComparison.EMPTY_SLOT,
    GemComparison.NO_ITEM,
  ]);
  for (const id of [11, 12, 13, 14]) kit.push(47, id, gem(12, id, 1));
  expect(compare(4)).toBe(GemComparison.SLOTS_FULL);
  // Merging frees the IDs of gems, and new gems can reuse them.
  kit.push(47, 4, gem(21, 6));
  expect(gems.getMyMaterialById(4)!.type).toBe(2);
});

test('merging all gems uses the oldest first, merges the results again, and skips locked and inserted gems', () => {
  const createStack = (mId: number, count: number, flags = {}) => ({ mId, count, ...flags });
  const kit = new ServiceKit(tables, {
    47: {
      1: createStack(11, 5),
      2: createStack(11, 2, { wearFlag: 1 }),
      3: createStack(11, 9, { lockFlag: 1 }),
      4: createStack(12, 1),
      5: createStack(21, 2),
    },
  });
  const gems = kit.start(new GemService());
  // Six gems of quality 1 merge into two of quality 2. These merge with the existing one into one of quality 3.
  expect(gems.getQuickCombineCosts()).toEqual([
    { gId: 1, count: 5 },
    { gId: 2, count: 1 },
    { gId: 4, count: 1 },
  ]);
});
