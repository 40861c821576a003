// Runs a battle headless and synchronously, for server-side verification, level balancing and tests.

import { ObjectUtils } from '../../base/objectUtils';
import { BattleActionRegisterUtil } from '../actions/battleActionRegister';
import type { ClockModelBase } from '../core/clock/clockModelBase';
import type { UserCtlData } from '../core/record/recordModelBase';
import { BattleModeFactory } from '../core/scene/battleCommands';
import type { BattleScene } from '../core/scene/battleScene';
import type { BattleConfig } from '../define/battleConfig';
import type { BattleReport, BattleTrace, RecordModel } from '../model/recordModel';
import { registerVerifyModes } from './pveCommands';

/** Upper limit: 30 minutes at 15 ticks per second. */
const MAX_TICKS = 15 * 60 * 30;

let isRegistered = false;
export function registerActionsAndModes(): void {
  if (isRegistered) return;
  isRegistered = true;
  BattleActionRegisterUtil.registerBattleActions();
  BattleActionRegisterUtil.registerBattleUtilFunc();
  registerVerifyModes();
}

interface BattleRun {
  scene: BattleScene;
  clock: ClockModelBase;
  record: RecordModel;
}

/** Starts a headless battle with recorded inputs, without changing `param`. */
export function startBattleRun(param: BattleConfig, inputs: UserCtlData): BattleRun {
  registerActionsAndModes();
  const mode = BattleModeFactory.getModeCfg(param.modeType);
  if (!mode) throw new Error(`battles of mode ${param.modeType} can't be verified`);
  const scene = BattleModeFactory.buildBattleScene(mode.verifyModeType);
  scene.enterBattle(ObjectUtils.deepCopy(param), { userCtlData: inputs });
  const clock = scene.battleModel.getModel('clockModel');
  clock.startWithoutFrames();
  return { scene, clock, record: scene.battleModel.getModel('recordModel') };
}

interface RunResult {
  report: BattleReport;
  trace: BattleTrace;
}
/** Runs a battle to its end. Returns null if it doesn't end. */
export function runBattle(param: BattleConfig, inputs: UserCtlData): RunResult | null {
  const { scene, clock, record } = startBattleRun(param, inputs);
  try {
    for (let ticks = 0; ticks < MAX_TICKS && !record.hasBattleEnd; ticks++) clock.nextLogicTick();
    const { battleEndParam: report, battleTestParam: trace } = scene;
    return report && trace && { report, trace };
  } finally {
    scene.dispose();
  }
}
