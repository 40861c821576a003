import { expect, it, vi } from 'vitest';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import { BattleScene, SceneEvent } from '../../../battle/core/scene/battleScene';
import { ModeType } from '../../../battle/mode/modeType';
import { NO_WINNER } from '../../../data/levelData';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { BattleEventService } from './battleEventService';

it.each([
  { winCamp: 1, shown: 1, told: [] },
  { winCamp: NO_WINNER, shown: 0, told: ['这场战斗已失效，不计战果'] },
])(
  'a verdict for $winCamp that comes after the battle was left is asked for again, and told in the lobby',
  ({ winCamp, shown, told }) => {
    const kit = new ServiceKit({ chapterSetting: [{ id: 1, chapterMap: 1 }] });
    let push: (verdict: object) => void;
    const net = ProtoSendHelper.instance;
    vi.spyOn(net, 'on_PushBattleEnd').mockImplementation((handler) => void (push = handler as typeof push));
    const ends = vi.spyOn(net, 'PveBattleEnd').mockImplementation(() => {});
    const tips = vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation(() => {});
    const opened = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
    const scene = new BattleScene(ModeType.chapter);
    vi.spyOn(BattleModeFactory, 'buildBattleScene').mockReturnValue(scene);
    const service = kit.start(new BattleEventService());

    scene.battleId = 7;
    service.enterBattle(JSON.stringify({ modeType: ModeType.chapter, battleId: 7 }));
    const battleExtraInfo = { winCampId: 1, star: 3 };
    scene.setBattleEndParam({ winCampId: 1, battleExtraInfo, rogueJobSkillCards: {}, record: {} });
    service.sendBattelResult(7, scene.battleEndParam, vi.fn(), vi.fn());
    scene.fire(SceneEvent.LEFT, { succ: true });
    service.handleReconnect();
    expect(ends).toHaveBeenCalledTimes(3);
    const verdict = { result: 0, battleId: 7, rewards: '1:1:50', winCamp };
    push!(verdict);
    push!(verdict);
    expect(tips.mock.calls.flat()).toEqual(told);
    expect(opened).toHaveBeenCalledTimes(shown);
    if (shown > 0) expect(opened.mock.lastCall![1]).toMatchObject({ win: true, star: 3 });
    vi.restoreAllMocks();
  },
);
