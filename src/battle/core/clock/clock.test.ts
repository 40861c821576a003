import { afterEach, describe, expect, it } from 'vitest';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { UserCtlModel } from '../../../unshipped/battle/userCtlModel';
import { PLAYER_CAMP } from '../../define/camps';
import { RecordModelBase, type UserCtlData } from '../record/recordModelBase';
import { UserCtlReplayPlugin } from '../record/replay';
import type { BattleConfig } from '../scene/battleModel';
import { BattleScene } from '../scene/battleScene';
import { ClockModelBase } from './clockModelBase';

function createClock(param: Partial<BattleConfig> = {}, userCtlData?: UserCtlData) {
  const scene = new BattleScene(1);
  const { battleModel: model, dispatcher } = scene;
  const enterBattleParam = {
    battleScene: scene,
    enterParam: param as BattleConfig,
    replayParam: { userCtlData },
  };
  scene.enterBattleParam = enterBattleParam;
  const clock = new ClockModelBase();
  const record = new RecordModelBase();
  const driver = new UserCtlModel();
  for (const subModel of [clock, record, driver]) model.registerModel(subModel);
  model.initSubModel(enterBattleParam);
  const ticks: string[] = [];
  dispatcher.on('CE_tickEvent', () => void ticks.push(`L${clock.getLogicTime()}`));
  dispatcher.on('CE_viewTickEvent', () => void ticks.push(`V${clock.getViewLogicTime()}`));
  const runFrames = (count: number): string => {
    ticks.length = 0;
    for (let i = 0; i < count; i++) clock.onEnterFrame();
    return ticks.join(' ');
  };
  return { scene, model, dispatcher, clock, record, driver, runFrames };
}

describe('battle clock', () => {
  afterEach(() => {
    EnterFrameDispatcher.instance.frameRate = 60;
  });

  it('runs in fixed steps, and the view never overtakes the rules', () => {
    const { runFrames } = createClock();
    expect([runFrames(3), runFrames(1), runFrames(3), runFrames(1)]).toEqual([
      '',
      'L67 V17',
      'V33 V50 V67',
      'L133 V83',
    ]);
    EnterFrameDispatcher.instance.frameRate = 30;
    expect(createClock().runFrames(3)).toBe('L67 V33');
  });

  it('runs equally fast at all frame rates', () => {
    const times = [10, 60, 100].map((rate) => {
      const { clock } = createClock();
      for (let i = 0; i < 2 * rate; i++) clock.onEnterFrame(1000 / rate);
      return clock.getLogicTime();
    });
    expect(times).toEqual([2000, 2000, 2000]);
  });

  it('scales the number of steps, and ignores NaN', () => {
    const { clock, runFrames } = createClock();
    clock.setTimeScale(1.5);
    runFrames(8);
    expect(clock.getFrameIndex()).toBe(3);
    clock.setTimeScale(Number.NaN);
    expect(clock.getTimeScale()).toBe(1.5);
    clock.setTimeScale(0);
    expect(runFrames(50)).toBe('');
  });

  it('drops the rest of the frame if a tick pauses the clock', () => {
    const { clock, dispatcher, driver, runFrames } = createClock();
    clock.setTimeScale(100);
    dispatcher.once('CE_tickEvent', () => clock.pause());
    expect(runFrames(3)).toBe('L67 V17');
    driver.driveToTime(null, 9);
    expect(clock.getFrameIndex()).toBe(1);
    clock.resume();
    clock.setTimeScale(1);
    driver.driveToTime(null, 9);
    expect(clock.getFrameIndex()).toBe(9);
  });
});

describe('replay', () => {
  it('repeats recorded inputs in their frames, and skips invalid ones', () => {
    const input = (btnType: number, btnParam: number | string) => ({
      campId: PLAYER_CAMP,
      btnType,
      btnParam,
    });
    const { clock, dispatcher, driver, model, record } = createClock({}, {
      userTriggerBtnInfo: { 2: [input(1, 5), null, input(2, 'a')], 3: 'x' },
    } as never);
    const plugin = new UserCtlReplayPlugin(model);
    plugin.onActive();
    dispatcher.on('BUCE_tryTriggerBtn', ({ data }) =>
      record.addTriggerBtnInfo(clock.getFrameIndex(), data.campId, data.btnType, data.btnParam),
    );
    driver.driveToTime(null, 4);
    const played = { userTriggerBtnInfo: { 2: [input(1, 5), input(2, 'a')] } };
    expect([record.getUserCtlRecord(), driver.getFrameCtl()]).toEqual([played, played]);
    driver.nextTick();
    expect(driver.getFrameCtl()).toBeUndefined();
  });
});
