import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppCommandGroup, AppSimpleCommand } from '../../../base/commands';
import { SERVER_ERROR } from '../../../base/socketFrames';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import { BattleScene } from '../../../battle/core/scene/battleScene';
import type { BattleReport } from '../../../battle/model/recordModel';
import { FeatureId } from '../../../data/features';
import { RESULT_PENDING } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { Tower } from '../../../data/storedValues';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { BattleEventService } from './battleEventService';
import { ChallengeService } from './challengeService';
import { loadResult, storeResult } from './storedResult';
import { ChallengeAbyssService } from './towerServices';

let toasts: string[];
beforeEach(() => {
  toasts = [];
  vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation((text) => void toasts.push(text));
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  storeResult(null);
});
afterEach(() => vi.restoreAllMocks());

class TestCommands extends AppCommandGroup {
  constructor(private readonly _step: AppSimpleCommand) {
    super();
  }
  override initCommand(): void {
    this.registerCommand(this._step);
  }
}

/** The next battle of mode 99 loads until `loading` succeeds or fails. */
function mockScene() {
  const loading = new AppSimpleCommand();
  loading.execute = () => {};
  const leaving = new AppSimpleCommand();
  leaving.execute = () => leaving.success();
  const scene = new BattleScene(99);
  scene.setupBattleScene(new TestCommands(loading), new TestCommands(leaving));
  vi.spyOn(BattleModeFactory, 'buildBattleScene').mockReturnValue(scene);
  return { scene, loading };
}

it('a battle that fails to load isn’t reported as started', () => {
  const battles = new ServiceKit().start(new BattleEventService());
  const { loading } = mockScene();
  const onStart = vi.fn();
  battles.on('BE_START_BATTLE_EVENT', onStart);
  battles.enterBattle(JSON.stringify({ modeType: 99, battleId: 5 }));
  loading.fail('no map');
  expect([onStart.mock.calls.length, battles.stage]).toEqual([0, 'none']);
});

it.each<[string, (scene: BattleScene) => void]>([
  ['is left', (scene) => scene.leaveBattle()],
  ['is aborted by a restart', (scene) => scene.dispatcher.fire('BRE_battleRestart')],
])('taps on different screens request only one battle, until it %s', (_how, end) => {
  const kit = new ServiceKit();
  const battles = kit.start(new BattleEventService());
  const [levels, tower] = [kit.start(new ChallengeService()), kit.start(new ChallengeAbyssService())];
  const tapAll = (): number => {
    levels.startBattle(1);
    tower.gameBattleStart();
    levels.startBattle(2);
    return kit.sent.length;
  };
  const { scene, loading } = mockScene();
  expect(tapAll()).toBe(1);
  SystemPanels._clearLoadings();
  const showLoading = vi.spyOn(SystemPanels, 'showLoading');
  expect(tapAll()).toBe(1);
  expect(showLoading).toHaveBeenCalled();
  kit.sent[0].answer({ result: RESULT_PENDING });
  expect(toasts).toEqual(['上一场战斗还在结算，请稍候']);
  expect(tapAll()).toBe(2);
  const param = JSON.stringify({ modeType: 99, battleId: 5 });
  kit.sent[1].answer({ result: 0, fightStartParam: new GZipInfoData().setJsonStr(param) });
  showLoading.mockClear();
  expect([tapAll(), battles.stage]).toEqual([2, 'loading']);
  expect(showLoading).toHaveBeenCalled();
  loading.success();
  showLoading.mockClear();
  expect([tapAll(), battles.stage]).toEqual([2, 'fighting']);
  expect(showLoading).not.toHaveBeenCalled();
  end(scene);
  expect([battles.stage, tapAll()]).toEqual(['none', 3]);
});

const END = {
  winCampId: 1,
  battleExtraInfo: { winCampId: 1, star: 3 },
  record: {},
} as unknown as BattleReport;

it.each([
  { reply: 'a verdict', result: 0 },
  { reply: 'a refusal', result: -4 },
])('a pending result prevents the next battle until $reply, also after server errors', ({ result }) => {
  const kit = new ServiceKit();
  let push!: (verdict: object) => void;
  vi.spyOn(ProtoSendHelper.instance, 'on_PushBattleEnd').mockImplementation(
    (handler: any) => (push = handler),
  );
  vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  storeResult({ battleId: 7, modeType: ModeType.chapter, end: END });
  const battles = kit.start(new BattleEventService());
  const levels = kit.start(new ChallengeService());
  kit.sent.at(-1)!.answer({ result: SERVER_ERROR });
  for (let taps = 1; taps <= 2; taps++) {
    levels.startBattle(1);
    expect([battles.stage, loadResult()?.battleId, kit.sent.length]).toEqual(['over', 7, 1 + taps]);
  }
  expect(toasts).toEqual(['上一场战斗还在结算，请稍候', '上一场战斗还在结算，请稍候']);
  const [, firstReply, secondReply] = kit.sent;
  firstReply.answer({ result });
  if (result === 0) {
    push({ battleId: 7, rewards: '1:1:50', winCamp: 1 });
    GameModuleMgr.me.fire(ModuleEvent.CLOSE, FeatureId.BattleResult);
  }
  levels.startBattle(1);
  secondReply.answer({ result });
  expect([battles.stage, loadResult()]).toEqual(['requested', null]);
  expect(kit.sent.at(-1)!.request).toMatchObject({ chapterId: 1 });
});

it('a floor won before a reload is reported once', () => {
  const kit = new ServiceKit({}, { [Tower.type]: { [Tower.highestFloor.id]: 4, [Tower.round.id]: 2 } });
  let push!: (verdict: object) => void;
  vi.spyOn(ProtoSendHelper.instance, 'on_PushBattleEnd').mockImplementation(
    (handler: any) => (push = handler),
  );
  storeResult({ battleId: 7, modeType: ModeType.tower, end: END });
  kit.start(new ChallengeAbyssService());
  const battles = kit.start(new BattleEventService());
  push({ battleId: 7, rewards: '', winCamp: 1 });
  expect([battles.stage, loadResult(), toasts]).toEqual(['none', null, ['第4层已通过！']]);
});
