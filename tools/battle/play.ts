// Simulates a battle headless, and returns its statistics.

import type { VerifiedResult } from '../../server/rules/battle/battleReplay';
import { MD5 } from '../../src/base/md5';
import { ObjectUtils } from '../../src/base/objectUtils';
import { setErrorSink } from '../../src/base/report';
import type { UserCtlData } from '../../src/battle/core/record/recordModelBase';
import { BattleModeFactory } from '../../src/battle/core/scene/battleCommands';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { registerActionsAndModes } from '../../src/battle/mode/runBattle';
import type { FrameSnapshot } from '../../src/battle/model/frameSnapshot';
import { FrameDataPlugin } from '../../src/battle/rules/record/frameDataPlugin';

/** 15 minutes of 15 ticks per second. */
const MAX_TICKS = 15 * 60 * 15;

export interface Player {
  /** Called after each tick. May trigger inputs. */
  act(scene: BattleScene, tick: number): void;
}
export interface Outcome {
  winCamp: number;
  ticks: number;
  /** Duration of the battle in simulated time. */
  battleMs: number;
  cpuMs: number;
  /** Hash of the final state. Equal battles have equal hashes. */
  hash: string;
  /** Damage by camp and unit. */
  damageByUnit: Record<string, number>;
  inputs: UserCtlData | null;
  /** Result that the server would compute for a replay. Null for duels. */
  verifiedResult: VerifiedResult | null;
  /** Errors and warnings. */
  errors: string[];
}
export interface PlayOptions {
  player?: Player;
  inputs?: UserCtlData | null;
  /** Stops the simulation early. */
  maxTicks?: number;
  /** Plays on after a skill script has failed. Otherwise `play` throws, because such a battle may take hours. */
  toleratesFailedScripts?: boolean;
  onTick?(state: FrameSnapshot, tick: number): void;
}

/**
 * First script error of this process. All later battles fail, too, because the same script doesn't report its error
 * again.
 */
let scriptError: string | null = null;

/** Adds all errors and warnings to a list instead of printing them. Returns a function that stops this. */
function captureErrors(errors: string[]): () => void {
  const { error, warn } = console;
  console.error = console.warn = (...parts: unknown[]) => void errors.push(parts.map(String).join(' '));
  setErrorSink((title, cause) => {
    const message = `${title} ${cause ?? ''}`;
    errors.push(message);
    if (title.startsWith('script failed')) scriptError ??= message;
  });
  return () => {
    setErrorSink(null);
    Object.assign(console, { error, warn });
  };
}

/** Returns the damage to other roles by "camp:unit". The scene updates it during the battle. */
function recordDamage({ battleModel, dispatcher }: BattleScene): Record<string, number> {
  const roles = battleModel.getModel('roleModel');
  const damageByUnit: Record<string, number> = {};
  dispatcher.on('RE_roleDamage', ({ data }) => {
    const source = roles.getRoleByIdIgnoreAlive(data.sourceRoleId)?.getInfo();
    if (!source || source === data.targetRole.getInfo()) return;
    const key = `${source.campId}:${source.getDefineId()}`;
    damageByUnit[key] = (damageByUnit[key] ?? 0) + Math.abs(data.deltHp);
  });
  return damageByUnit;
}

/** Returns a hash of everything that must be equal after two runs of a battle. */
function hashState({ battleModel }: BattleScene, frame: FrameSnapshot): string {
  const roleBuffs = [...battleModel.getModel('buffModel').getAllRoleBuffMap()];
  const state = {
    frame,
    // The next random number shows whether both battles have used the same number of them.
    nextRandom: battleModel.random(),
    buffs: roleBuffs.map(([roleId, buffs]) => [
      roleId,
      [...buffs].map(([buffId, { composeTimes }]) => [buffId, composeTimes]),
    ]),
    winCamp: battleModel.getModel('recordModel').winCampId,
  };
  return MD5.hex_md5(JSON.stringify(state));
}

/** Simulates a battle until its end or `maxTicks`. Inputs come from `player`, or from the recorded `inputs`. */
export function play(
  param: BattleConfig,
  { player, inputs, onTick, maxTicks = MAX_TICKS, toleratesFailedScripts }: PlayOptions = {},
): Outcome {
  registerActionsAndModes();
  const errors: string[] = [];
  const restoreErrors = captureErrors(errors);
  // Some modes have a headless variant for the verification.
  const mode = BattleModeFactory.getModeCfg(param.modeType)?.verifyModeType ?? param.modeType;
  const scene = BattleModeFactory.buildBattleScene(mode);
  try {
    scene.enterBattle(ObjectUtils.deepCopy(param), inputs ? { userCtlData: inputs } : undefined);
    const clock = scene.battleModel.getModel('clockModel');
    const record = scene.battleModel.getModel('recordModel');
    const frames = scene.getPluginMediator().getPlugin(FrameDataPlugin)!;
    const damageByUnit = recordDamage(scene);
    const pickedCards: number[] = [];
    scene.dispatcher.on('BG_rogue', ({ data }) => pickedCards.push(data.id));
    clock.startWithoutFrames();
    const startTime = performance.now();
    let ticks = 0;
    while (!record.hasBattleEnd && ticks < maxTicks) {
      clock.nextLogicTick();
      ticks++;
      if (scriptError && !toleratesFailedScripts) throw new Error(scriptError);
      onTick?.(frames.takeSnapshot(), ticks);
      if (!record.hasBattleEnd) player?.act(scene, ticks);
    }
    const cpuMs = performance.now() - startTime;
    return {
      winCamp: record.winCampId ?? 0,
      ticks,
      battleMs: clock.getLogicTime(),
      cpuMs: Math.round(cpuMs * 10) / 10,
      hash: hashState(scene, frames.takeSnapshot()),
      damageByUnit,
      inputs: record.getUserCtlRecord() ?? null,
      verifiedResult: scene.battleEndParam && { ...scene.battleEndParam, pickedCards },
      errors,
    };
  } finally {
    scene.dispose();
    restoreErrors();
  }
}
