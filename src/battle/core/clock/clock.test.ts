import { afterEach, describe, expect, it } from 'vitest';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { PLAYER } from '../../define/camps';
import { RecordModelBase } from '../record/recordModelBase';
import { UserCtlReplayPlugin } from '../record/replay';
import { UserCtlModel } from '../record/userCtlModel';
import { BattleScene } from '../scene/battleScene';
import { ClockModelBase } from './clockModelBase';

function clockOf(param = {}, replayParam: any = null) {
  const scene = new BattleScene(1);
  const { battleModel: model, dispatcher } = scene;
  const enterBattleParam = { battleScene: scene, enterParam: param, replayParam };
  scene.enterBattleParam = enterBattleParam;
  const clock = new ClockModelBase();
  const record = new RecordModelBase();
  const driver = new UserCtlModel();
  for (const each of [clock, record, driver]) model.registerModel(each);
  model.initSubModel(enterBattleParam);
  const heard: string[] = [];
  dispatcher.on('CE_tickEvent', () => void heard.push(`L${clock.getLogicTime()}`));
  dispatcher.on('CE_viewTickEvent', () => void heard.push(`V${clock.getViewLogicTime()}`));
  const frames = (count: number): string => {
    heard.length = 0;
    for (let i = 0; i < count; i++) clock.onEnterFrame();
    return heard.join(' ');
  };
  return { scene, model, dispatcher, clock, record, driver, frames };
}

describe('battle clock', () => {
  afterEach(() => {
    EnterFrameDispatcher.instance.frameRate = 60;
  });

  it('goes in fixed steps, the view never ahead of the fight', () => {
    const { frames } = clockOf();
    expect([frames(3), frames(1), frames(3), frames(1)]).toEqual(['', 'L67 V17', 'V33 V50 V67', 'L133 V83']);
    EnterFrameDispatcher.instance.frameRate = 30;
    expect(clockOf().frames(3)).toBe('L67 V33');
  });

  it('lasts equally long on slow devices', () => {
    const times = [10, 60, 100].map((rate) => {
      const { clock } = clockOf();
      for (let i = 0; i < 2 * rate; i++) clock.onEnterFrame(1000 / rate);
      return clock.getLogicTime();
    });
    expect(times).toEqual([2000, 2000, 2000]);
  });

  it('makes more or fewer steps at other speeds, and none at values that are none', () => {
    const { clock, frames } = clockOf();
    clock.setTimeScale(1.5);
    frames(8);
    expect(clock.getFrameIndex()).toBe(3);
    clock.setTimeScale(Number.NaN);
    expect(clock.getTimeScale()).toBe(1.5);
    clock.setTimeScale(0);
    expect(frames(50)).toBe('');
  });

  it('drops the rest of the frame when a tick pauses it', () => {
    const { clock, dispatcher, driver, frames } = clockOf();
    clock.setTimeScale(100);
    dispatcher.once('CE_tickEvent', () => clock.pause());
    expect(frames(3)).toBe('L67 V17');
    driver.driveToTime(null, 9);
    expect(clock.getFrameIndex()).toBe(1);
    clock.resume();
    clock.setTimeScale(1);
    driver.driveToTime(null, 9);
    expect(clock.getFrameIndex()).toBe(9);
  });
});

describe('replay', () => {
  it('makes the recorded inputs again in their frames, and skips what is none', () => {
    const press = (btnType: number, btnParam: number | string) => ({ campId: PLAYER, btnType, btnParam });
    const { clock, dispatcher, driver, model, record } = clockOf(
      {},
      { userCtlData: { userTriggerBtnInfo: { 2: [press(1, 5), null, press(2, 'a')], 3: 'x' } } },
    );
    const plugin = new UserCtlReplayPlugin(model);
    plugin.onActive();
    dispatcher.on('BUCE_tryTriggerBtn', ({ data }) =>
      record.addTriggerBtnInfo(clock.getFrameIndex(), data.campId, data.btnType, data.btnParam),
    );
    driver.driveToTime(null, 4);
    const played = { userTriggerBtnInfo: { 2: [press(1, 5), press(2, 'a')] } };
    expect([record.getUserCtlRecord(), driver.getFrameCtl()]).toEqual([played, played]);
    driver.nextTick();
    expect(driver.getFrameCtl()).toBeUndefined();
  });
});
