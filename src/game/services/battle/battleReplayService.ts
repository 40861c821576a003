import type { UserCtlData } from '../../../battle/core/record/recordModelBase';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import type { BattleModelName, BattleModels } from '../../../battle/core/scene/battleModel';
import type { BattleScene } from '../../../battle/core/scene/battleScene';
import type { BattleConfig } from '../../../battle/define/battleConfig';
import { battleDebug } from '../../../battle/define/battleDebug';
import { BattleLog } from '../../../battle/define/battleLog';
import type { runBattle } from '../../../battle/mode/runBattle';
import type { BattleReport, BattleTrace } from '../../../battle/model/recordModel';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { UserInfo } from '../../../protocol/records/userInfo';
import { downloadText } from '../../utils/downloadText';
import { BattleFrameAnalyst, BattleVerifyAnalyst } from './battleAnalysts';
import { type BattleInfo, BattleInfoMgr } from './battleInfoMgr';

/** A battle that may still be loading, or has just been left. It has no models then. */
export interface CurrentBattle extends Omit<BattleScene, 'battleModel'> {
  readonly battleModel: {
    getModel<Name extends BattleModelName>(name: Name): BattleModels[Name] | undefined;
  };
}

/**
 * Base of the battle service, for debugging: saves battles, and replays them on the screen, or headless to compare the
 * results.
 */
export abstract class BattleReplayService extends ServiceBaseWithReconnect {
  /** Runs a battle headless. Assigned when the battle code has loaded. */
  static runHeadless: typeof runBattle;
  /** The last battles, or null unless a developer has enabled the history. */
  private _history: BattleInfoMgr | null = null;

  abstract getCurBattleScene(): CurrentBattle | undefined;
  protected abstract readParam(text: string): BattleConfig;
  /** Loads a battle and shows it. `replay` contains the recorded inputs, if there are any. */
  protected abstract enter(mode: number, param: BattleConfig, replay: { userCtlData: UserCtlData }): void;

  protected override initOKEnd(): void {
    super.initOKEnd();
    if (battleDebug.keepBattles) this._history = new BattleInfoMgr(UserInfo.storageKey);
  }
  /** Saves how a battle has started. It is listed only after it has ended. */
  protected saveBattleStart(battleId: number, startParam: string): void {
    this._history?.setInfo({ battleId, startParam, ctrlInfo: '' });
  }
  protected saveBattleEnd(battleId: number, report: object): void {
    const info = this._history?.getInfo(battleId);
    if (!info) return;
    this._history!.setInfo({ ...info, ctrlInfo: JSON.stringify(report) });
    this._history!.addBattleId(battleId);
  }
  /** IDs of the stored battles, newest first. */
  get battleIdList(): number[] {
    return this._history?.battleIdList ?? [];
  }
  /** Data of the newest battle as JSON. */
  get battleData(): string {
    const info = this._history?.getInfo(this.battleIdList[0]);
    return info ? JSON.stringify(info) : '';
  }
  getBattleInfo(id: number): BattleInfo | undefined {
    return this._history?.getInfo(id);
  }
  /** Adds a battle to the list of stored ones. */
  setBattleId(id: number): void {
    this._history?.addBattleId(id);
  }
  setBattleData(info: BattleInfo): void {
    this._history?.setInfo(info);
  }
  /** Replays a stored battle. Does nothing for battles that haven't ended. */
  replayBattle({ startParam, ctrlInfo }: BattleInfo): void {
    if (startParam && ctrlInfo) this.localReplay(startParam, ctrlInfo);
  }
  /** Replays a battle on the screen. The player can't change it, and nothing is sent to the server. */
  localReplay(startParam: string, ctrlInfo: string): void {
    const config = this.readParam(startParam);
    const mode = BattleModeFactory.getModeCfg(config.modeType)?.replayModeType;
    if (mode) this.enter(mode, config, { userCtlData: JSON.parse(ctrlInfo).userCtlData ?? {} });
  }
  /**
   * Replays a battle headless, and returns whether the report is identical. Returns null if there is no battle. Without
   * `playedTrace`, only the reports are compared, because an empty trace has no differences.
   */
  verifyBattle(
    { battleId, startParam, ctrlInfo }: BattleInfo,
    playedTrace: BattleTrace = { recordInfos: {}, frames: [] },
  ): boolean | null {
    if (!startParam || !ctrlInfo) return null;
    const config = this.readParam(startParam);
    if (!BattleModeFactory.getModeCfg(config.modeType)) return null;
    const playedReport: BattleReport = JSON.parse(ctrlInfo);
    const replayedRun = BattleReplayService.runHeadless(config, playedReport.userCtlData ?? {});
    if (!replayedRun) return null;
    const frameDifference = new BattleFrameAnalyst().checkFrames(
      playedTrace.frames,
      replayedRun.trace.frames,
    );
    const analyst = new BattleVerifyAnalyst();
    const isSame = analyst.checkEndParam(battleId, playedReport, replayedRun.report, frameDifference);
    if (isSame) return true;
    const differences = analyst.checkRecordInfos(playedTrace.recordInfos, replayedRun.trace.recordInfos);
    for (const difference of differences) console.error(difference);
    return false;
  }
  /** Verifies a battle that has just ended, including all of its frames if they were recorded. */
  localVerify({ battleId, battleEndParam: report, battleTestParam: trace }: CurrentBattle): void {
    const startParam = this._history?.getInfo(battleId)?.startParam;
    if (!startParam || !trace) BattleLog.d(`无法获取进战斗的数据，跳过校验 battleId:${battleId}`);
    else if (this.verifyBattle({ battleId, startParam, ctrlInfo: JSON.stringify(report) }, trace) === false)
      battleDebug.verifyFail.push(battleId);
  }
  /**
   * Downloads data of the current battle as a file. `kind` is 0 for its frames and events, 1 for its start parameter,
   * and 2 for its report.
   */
  writeLog(kind: 0 | 1 | 2): void {
    const scene = this.getCurBattleScene();
    if (!scene) return;
    const files = [
      { name: 'battleTestParam', content: scene.battleTestParam },
      { name: 'battleParam', content: scene.enterBattleParam?.enterParam },
      { name: 'battleEndParam', content: scene.battleEndParam },
    ];
    const { name, content } = files[kind];
    downloadText(name, JSON.stringify(content));
  }
  changeSpeed(scale: number): void {
    this.getCurBattleScene()?.battleModel.getModel('clockModel')?.setTimeScale(scale);
  }
}
