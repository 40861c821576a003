import { afterEach, expect, it, vi } from 'vitest';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { BattleFrameAnalyst, BattleVerifyAnalyst } from './battleAnalysts';
import { BattleInfoMgr } from './battleInfoMgr';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('stores the IDs of fifty battles, and the last battle, across restarts', () => {
  const storage = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => storage.set(key, text),
  });
  const battles = new BattleInfoMgr('bear_7');
  for (let id = 1; id <= 51; id++) battles.addBattleId(id);
  for (const battleId of [50, 51]) battles.setInfo({ battleId, startParam: '{}', ctrlInfo: '{}' });
  const reloaded = new BattleInfoMgr('bear_7');
  expect([reloaded.battleIdList.length, reloaded.battleIdList[0], reloaded.battleIdList.at(-1)]).toEqual([
    50, 51, 2,
  ]);
  expect([reloaded.getInfo(50), reloaded.getInfo(51)?.startParam]).toEqual([undefined, '{}']);
  expect(new BattleInfoMgr('fox_7').battleIdList).toEqual([]);
});

it('reports whether two runs of a battle are identical, and where they differ', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const shown = vi.spyOn(SystemPanels, 'showConfirmPanel').mockReturnValue(null);
  const userCtlData = { inputs: [{ frame: 7, cards: [3, 1] }] };
  const end = { winCampId: PLAYER_CAMP, endFrame: 90, record: { 101: { 0: 5 } }, userCtlData, houseHpPer: 3 };
  const analyst = new BattleVerifyAnalyst();
  expect(analyst.checkEndParam(4, end, { ...structuredClone(end), houseHpPer: 4 })).toBe(true);
  expect(shown).not.toHaveBeenCalled();
  expect(analyst.checkEndParam(4, end, { ...end, record: { 101: { 0: 6 } } })).toBe(false);
  expect(shown).toHaveBeenCalledWith(
    expect.stringMatching(/battleId:4\nrecord.101.0: 5 \/ 6$/),
    expect.any(Function),
  );

  const frame = (frameIndex: number, hp: number): any => ({ frameIndex, roles: { 1: { prop: { 3: hp } } } });
  const runs = [
    [frame(1, 9), frame(2, 8)],
    [frame(1, 9), frame(2, 7)],
  ];
  expect(new BattleFrameAnalyst().checkFrames(runs[0], runs[1])).toBe('第2帧 roles.1.prop.3: 8 / 7');
  expect(new BattleFrameAnalyst().checkFrames(runs[0], structuredClone(runs[0]))).toBe('');

  const events = Array.from({ length: 30 }, (_, i) => `${i}_7`);
  const differences = analyst.checkRecordInfos(
    { randoms: events, useCard: ['3_1_2'], addHero: ['1_1'] },
    { randoms: events.with(20, '20_8'), useCard: [], addHero: ['1_1'], dieRoles: ['9_1'] },
  );
  expect(differences).toEqual([
    expect.stringMatching(/^【随机数】 20\n10_7 \/ 10_7\n[\s\S]*\n20_7 \/ 20_8\n[\s\S]*\n29_7 \/ 29_7$/),
    '【使用卡片】 0\n3_1_2 / 无',
  ]);
});
