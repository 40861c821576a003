import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import { BattleScene } from '../../../battle/core/scene/battleScene';
import { PLAYER } from '../../../battle/define/camps';
import { Global } from '../../../data/cells';
import { NO_WINNER } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { TabStorage } from '../../../framework/utils/localStorage';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { BattleEventService } from './battleEventService';

const net = ProtoSendHelper.instance;
const END = {
  winCampId: PLAYER,
  battleExtraInfo: { winCampId: PLAYER, star: 3 },
  rogueJobSkillCards: {},
  record: {},
};
let kit: ServiceKit;
let push: (verdict: object) => void;
let tips: string[];
let tab: Map<string, string>;
beforeEach(() => {
  kit = new ServiceKit({ chapterSetting: [{ id: 1, chapterMap: 1 }] });
  tips = [];
  vi.spyOn(net, 'on_PushBattleEnd').mockImplementation((handler) => void (push = handler as typeof push));
  vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation((text) => void tips.push(text));
  tab = new Map();
  vi.spyOn(TabStorage, 'get').mockImplementation((key) => tab.get(key) ?? null);
  vi.spyOn(TabStorage, 'set').mockImplementation((key, text) => void tab.set(key, text));
});
afterEach(() => vi.restoreAllMocks());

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
])('the verdict $winCamp after the battle was left is asked for again and told in the lobby', (row) => {
  const ends = vi.spyOn(net, 'PveBattleEnd').mockImplementation(() => {});
  const opened = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const service = load();
  const scene = enter(service);
  scene.setBattleEndParam(END);
  service.sendBattelResult(7, END, vi.fn(), vi.fn());
  scene.fire('leaveSceneSucc', { succ: true });
  service.handleReconnect();
  expect(ends).toHaveBeenCalledTimes(3);
  for (let times = 0; times < 2; times++)
    push({ result: 0, battleId: 7, rewards: '1:1:50', winCamp: row.winCamp });
  expect((opened.mock.calls as unknown[][]).map(([, data]) => data)).toMatchObject(row.shown);
  expect(tips).toEqual(row.told);
});

it('a page that was loaded anew in a battle tells once that the battle is lost, unless the server knows its end', () => {
  enter(load());
  // The battle goes on in this tab while another one opens.
  const own = tab;
  tab = new Map();
  kit.push(Global.type, Global.battle.id, 7);
  load();
  tab = own;
  expect(tips).toEqual([]);
  // The server names the battle that it holds for running. 0: none, so the battle has ended; 8: another device fights
  // another one; 7: this one is lost, which is told once.
  for (const goesOn of [0, 8, 7, 7]) {
    kit.push(Global.type, Global.battle.id, goesOn);
    load();
    expect(tips).toHaveLength(Number(goesOn === 7));
  }
});
