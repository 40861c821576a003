import { afterEach, expect, test, vi } from 'vitest';
import { ServiceKit, type TestTables } from '../testing/serviceKit';
import { EquipService } from './equipService';
import { GemService } from './gemService';
import { GEM_COMPARE_RESULT as Result } from './userGemMaterial';

afterEach(() => vi.restoreAllMocks());

const SLOTS = [1, 2];
const QUALITIES = [1, 2, 3, 4, 5, 6];
const pieces = SLOTS.flatMap((type) =>
  QUALITIES.map((quality) => ({ id: type * 10 + quality, type, quality, name: '', des: '', icon: '' })),
);
const tables: TestTables = {
  equipItems: pieces,
  gemItems: pieces,
  gemBasicSetting: pieces,
  gemDefaultSetting: [{ gemCombineCount: 3 }],
  equipSetting: pieces.map(({ type, quality }) => ({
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
const worn = (mId: number) => ({ mId, wearState: 1 });

test('a place keeps its level for whatever is worn there, and lends it to the camps that the piece names', () => {
  const kit = new ServiceKit(tables, {
    1: { 1: 20 },
    2: { 5: 1 },
    43: {
      1: { equipmentId: 7, equipmentType: 1, equipmentLevel: 2 },
      2: { equipmentId: 8, equipmentType: 2, equipmentLevel: 1 },
    },
    46: { 7: worn(13), 8: worn(22), 9: { mId: 14, wearState: 0 } },
  });
  const equips = kit.start(new EquipService());
  expect([1, 2, 3].map((camp) => equips.getAttrByCastleType(camp)[19])).toEqual([60, 80, undefined]);
  // Level 1 costs less than the player has, level 2 more.
  expect(equips.getBodyEquips().map((piece) => piece.canUpgrade)).toEqual([false, true]);
  expect(equips.haveBetterEquip).toBe(true);
  kit.push(46, 7, { mId: 13, wearState: 0 });
  kit.push(46, 9, worn(14));
  kit.push(43, 1, { equipmentId: 9, equipmentType: 1, equipmentLevel: 2 });
  expect(equips.getAttrByCastleType(1)).toEqual({ 19: 80 });
  expect(equips.haveBetterEquip).toBe(false);
  kit.push(46, 8, null);
  expect(equips.getBodyEquips(true).map(({ gId }) => gId)).toEqual([9, -1]);
});

test('what a gem could do for the worn piece', () => {
  const gem = (mId: number, entryId: number, wearFlag = 0) => ({ mId, entryId, wearFlag, count: 1 });
  const kit = new ServiceKit(tables, {
    46: { 7: worn(13) },
    47: { 1: gem(14, 5, 1), 2: gem(14, 5), 3: gem(15, 5), 4: gem(11, 6), 5: gem(26, 6) },
  });
  kit.start(new EquipService());
  const gems = kit.start(new GemService());
  const compare = (id: number): number => gems.getMyMaterialById(id)!.compare;
  expect([1, 2, 3, 4, 5].map(compare)).toEqual([
    Result.RESULT_0,
    Result.RESULT_5,
    Result.RESULT_2,
    Result.RESULT_1,
    Result.RESULT_4,
  ]);
  for (const id of [11, 12, 13, 14]) kit.push(47, id, gem(12, id, 1));
  expect(compare(4)).toBe(Result.RESULT_3);
  // Merging frees the numbers of gems, and the new gems may get them.
  kit.push(47, 4, gem(21, 6));
  expect(gems.getMyMaterialById(4)!.type).toBe(2);
});

test('merging all gems takes the oldest first, merges on, and leaves locked ones and those in pieces', () => {
  const stack = (mId: number, count: number, more = {}) => ({ mId, count, ...more });
  const kit = new ServiceKit(tables, {
    47: {
      1: stack(11, 5),
      2: stack(11, 2, { wearFlag: 1 }),
      3: stack(11, 9, { lockFlag: 1 }),
      4: stack(12, 1),
      5: stack(21, 2),
    },
  });
  const gems = kit.start(new GemService());
  // Six gems of the first quality make two of the second. With another one of the second they make one of the third.
  expect(gems.getQuickCombineCosts()).toEqual([
    { gId: 1, count: 5 },
    { gId: 2, count: 1 },
    { gId: 4, count: 1 },
  ]);
});
