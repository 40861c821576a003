import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SERVER_ERROR } from '../../../base/wire';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import { BattleScene } from '../../../battle/core/scene/battleScene';
import { PLAYER } from '../../../battle/define/camps';
import type { BattleEnd } from '../../../battle/model/recordModel';
import { Global } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { NO_WINNER } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { BattleEventService } from './battleEventService';

const net = ProtoSendHelper.instance;
const END = {
  winCampId: PLAYER,
  battleExtraInfo: { winCampId: PLAYER, star: 3 },
  rogueJobSkillCards: {},
  record: {},
} as unknown as BattleEnd;
let kit: ServiceKit;
let push: (verdict: object) => void;
let tips: string[];
/** What the browser keeps. */
let kept: Map<string, string>;
beforeEach(() => {
  kit = new ServiceKit({ chapterSetting: [{ id: 1, chapterMap: 1 }] });
  tips = [];
  vi.spyOn(net, 'on_PushBattleEnd').mockImplementation((handler) => void (push = handler as typeof push));
  vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation((text) => void tips.push(text));
  kept = new Map();
  vi.spyOn(LocalStorage, 'getLocalString').mockImplementation((key) => kept.get(key) ?? null);
  vi.spyOn(LocalStorage, 'setLocalString').mockImplementation((key, text) => void kept.set(key, text));
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const load = (): BattleEventService => kit.start(new BattleEventService());
function enter(service: BattleEventService): BattleScene {
  const scene = new BattleScene(ModeType.chapter);
  vi.spyOn(BattleModeFactory, 'buildBattleScene').mockReturnValue(scene);
  scene.battleId = 7;
  service.enterBattle(JSON.stringify({ modeType: ModeType.chapter, battleId: 7 }));
  return scene;
}

it.each([
  { winCamp: PLAYER, shown: [{ win: true, star: 3 }], told: [] },
  { winCamp: NO_WINNER, shown: [], told: ['这场战斗已失效，不计战果'] },
])('the verdict $winCamp is asked for until it was seen in the lobby, also by the next page', (row) => {
  const ends = vi.spyOn(net, 'PveBattleEnd').mockImplementation(() => {});
  const opened = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const verdict = { result: 0, battleId: 7, rewards: '1:1:50', winCamp: row.winCamp };
  const service = load();
  const scene = enter(service);
  scene.setBattleEndParam(END);
  service.sendBattelResult(7, END, vi.fn(), vi.fn());
  scene.fire('leaveSceneSucc', { succ: true });
  service.handleReconnect();
  expect(ends).toHaveBeenCalledTimes(3);
  const next = load();
  expect([ends.mock.calls.length, next.isFighting]).toEqual([4, true]);
  expect(ends.mock.lastCall![0].getJsonStr()).toBe(JSON.stringify(END));
  push(verdict);
  expect((opened.mock.calls as unknown[][]).map(([, data]) => data)).toMatchObject(row.shown);
  GameModuleMgr.me.fire(ModuleEvent.OPEN, ModuleId.BattleResult);
  push(verdict);
  load();
  expect([ends.mock.calls.length, next.isFighting, tips]).toEqual([4, false, row.told]);
});

it.each([
  { answer: 'a fault of the server', result: SERVER_ERROR, isKept: true },
  { answer: 'a refusal', result: -4, isKept: false },
])('after $answer the end is sent again: $isKept', ({ result, isKept }) => {
  const ends = vi.spyOn(net, 'PveBattleEnd').mockImplementation(() => {});
  const service = load();
  enter(service);
  service.sendBattelResult(7, END, vi.fn(), vi.fn());
  load();
  ends.mock.lastCall![1]!({ result } as never);
  load();
  expect(ends).toHaveBeenCalledTimes(isKept ? 3 : 2);
});

it('the next battle begins when the result that has come meanwhile was read', () => {
  const service = load();
  const entered = vi.fn();
  const isOpen = vi.spyOn(GameModuleMgr.me, 'isOpen').mockReturnValue(true);
  service.requestBattle((done) => done({ result: 0, fightStartParam: new GZipInfoData() }), entered);
  expect(entered).not.toHaveBeenCalled();
  isOpen.mockReturnValue(false);
  for (let times = 0; times < 2; times++) GameModuleMgr.me.fire(ModuleEvent.CLOSE, ModuleId.BattleResult);
  expect(entered).toHaveBeenCalledTimes(1);
});

it('a new page tells once that a battle was lost with its page, unless the server knows its end', () => {
  // The server names the battle that it holds for running. 0: none, so the battle has ended; 8: another device fights
  // another one; 7: this one is lost.
  for (const goesOn of [0, 8, 7]) {
    kit.push(Global.type, Global.battle.id, goesOn);
    enter(load());
    for (let pages = 0; pages < 2; pages++) {
      load();
      vi.runAllTimers();
    }
    expect(tips).toHaveLength(Number(goesOn === 7));
  }
});

it('two pages of one browser: a battle that goes on in one is not lost, and its result is told once', () => {
  const pages: ((event: object) => void)[] = [];
  vi.stubGlobal('addEventListener', (_type: string, hear: (event: object) => void) => pages.push(hear));
  vi.mocked(LocalStorage.setLocalString).mockImplementation((key, newValue) => {
    kept.set(key, newValue);
    for (const hear of pages) hear({ key, newValue });
  });
  kit.push(Global.type, Global.battle.id, 7);
  enter(load());
  load();
  vi.runAllTimers();
  expect(tips).toEqual([]);
  // It was closed.
  pages.length = 0;
  load();
  vi.runAllTimers();
  expect(tips).toHaveLength(1);

  // What one page has told, the other one doesn't tell again.
  const first = load();
  enter(first);
  first.sendBattelResult(7, END, vi.fn(), vi.fn());
  const second = load();
  expect([first.awaitsResult, second.awaitsResult]).toEqual([true, true]);
  second.checkValid({ battleId: 7, winCamp: NO_WINNER });
  expect(first.awaitsResult).toBe(false);
});
