// A whole battle without pictures, at once: for checks on the server, for the balance of levels, for tests.

import { ObjectUtils } from '../../base/objectUtils';
import { BattleActionRegisterUtil } from '../actions/battleActionRegister';
import type { ClockModelBase } from '../core/clock/clockModelBase';
import type { UserCtlData } from '../core/record/recordModelBase';
import { BattleModeFactory } from '../core/scene/battleCommands';
import type { BattleScene } from '../core/scene/battleScene';
import type { BattleEnterParam } from '../define/enterParam';
import type { RecordModel } from '../model/recordModel';
import { registerVerifyModes } from './pveCommands';

/** Ticks of the longest battle that can be, at 15 a second. */
const MAX_TICKS = 15 * 60 * 30;

let isPrepared = false;
export function prepareBattles(): void {
  if (isPrepared) return;
  isPrepared = true;
  BattleActionRegisterUtil.registerBattleActions();
  BattleActionRegisterUtil.registerBattleUtilFunc();
  registerVerifyModes();
}

export interface BattleRun {
  scene: BattleScene;
  clock: ClockModelBase;
  record: RecordModel;
}

/** `param` stays as it is. Without recorded inputs the caller makes them. */
export function startRun(param: BattleEnterParam, inputs: UserCtlData | null = null): BattleRun {
  prepareBattles();
  const mode = BattleModeFactory.getModeCfg(param.modeType);
  if (!mode) throw new Error(`battles of mode ${param.modeType} can't be checked`);
  const scene = BattleModeFactory.buildBattleScene(mode.verifyModeType);
  scene.enterBattle(ObjectUtils.deepCopy(param), inputs && { userCtlData: inputs });
  const clock = scene.battleModel.getModel('clockModel');
  clock.startBattle(false);
  return { scene, clock, record: scene.battleModel.getModel('recordModel') };
}

export interface RunResult {
  /** The end parameter. */
  end: any;
  /** What two runs of a battle are compared by. */
  test: any;
}
/** Runs to the end; null when there was none. */
export function runBattle(param: BattleEnterParam, inputs: UserCtlData | null): RunResult | null {
  const { scene, clock, record } = startRun(param, inputs);
  try {
    for (let ticks = 0; ticks < MAX_TICKS && !record.hasBattleEnd; ticks++) clock.nextLogicTick();
    return record.hasBattleEnd ? { end: scene.battleEndParam, test: scene.battleTestParam } : null;
  } finally {
    scene.dispose();
  }
}
export const verifyRun = (param: BattleEnterParam, inputs: UserCtlData | null): any =>
  runBattle(param, inputs)?.end ?? null;
