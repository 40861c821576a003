import { BonusWrapper } from '../../../base/bonus';
import type { FeatureIdOf } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { SERVER_ERROR } from '../../../base/socketFrames';
import type { UserCtlData } from '../../../battle/core/record/recordModelBase';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import type { BattleScene } from '../../../battle/core/scene/battleScene';
import type { BattleConfig } from '../../../battle/define/battleConfig';
import { isPlayerDefeated, PLAYER_CAMP } from '../../../battle/define/camps';
import type { BattleReport } from '../../../battle/model/recordModel';
import { FeatureId } from '../../../data/features';
import { BattleData, NO_WINNER, RESULT_PENDING } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { PlayerValues } from '../../../data/storedValues';
import { PanelManager } from '../../../framework/panels/panelManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { runAfterDeferredCode } from '../../registry/deferredCode';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { ScreenArgs } from '../../registry/screenArgs';
import type { ScreenName } from '../../registry/screenTable';
import { getGlobalGenData, getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { BattleReplayService, type CurrentBattle } from './battleReplayService';
import { loadResult, type StoredResult, storeResult } from './storedResult';

/** Result of a battle after the server has verified it. */
export interface VerifiedBattleEnd {
  result: number;
  battleId: number;
  rewards: string;
  winCamp: number;
}
interface StartReply {
  result: number;
  fightStartParam: GZipInfoData;
}
/**
 * Progress of the player's current battle. `accepted` lasts until the previous battle has closed, `over` until the server
 * has verified the result, and `resultShown` until the result dialog closes.
 */
export type BattleStage = 'none' | 'requested' | 'accepted' | 'loading' | 'fighting' | 'over' | 'resultShown';
type VerifiedEndHandler = (verifiedEnd: VerifiedBattleEnd) => void;

const hasWon = (report: BattleReport): boolean => report.battleExtraInfo.winCampId === PLAYER_CAMP;
const isTowerWin = (mode: number, report: BattleReport): boolean => mode === ModeType.tower && hasWon(report);

const PENDING_TEXT = '上一场战斗还在结算，请稍候';
/** Default image of the enemy's house. */
const ENEMY_HOUSE = ImagePathUtils.getEnemyHouse('');

/** Key of the loading indicator between the tap and the battle. */
const LOADING_KEY = 'battle';

/** Client side of all battles, from the request to the result dialog. */
export class BattleEventService extends BattleReplayService {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    BE_START_BATTLE_EVENT: { type: number; battleScene: BattleScene };
    /** Fired when a battle is over and its result is being sent, with its mode. */
    BE_OVER_BATTLE_EVENT: number;
    /** Fired when a battle ends, before its scene is disposed. */
    BE_END_BATTLE_EVENT: CurrentBattle;
    /** `isWin` and `isDefeat` are both false for an aborted battle. */
    BE_AFTER_END_BATTLE_EVENT: { isWin: boolean; isDefeat: boolean; battleId: number };
    BE_ROGUE_EVENT_PICK_INDEX: { cfg: { id: number } };
    /** Fired for "back" if no dialog covers the battle. */
    BACK_PRESSED: null;
    BE_OPEN_BUY_PRIVILEGE_CARD: null;
    BE_CLOSE_BUY_PRIVILEGE_CARD_MODULE: { buySucc: boolean };
  };
  private _stage: BattleStage = 'none';
  /** Start parameter of the battle in the stage `accepted`, as JSON. */
  private _acceptedStartParam = '';
  /** Screen that shows the result, and a callback that leaves the battle behind it. */
  private _resultScreen: { id: FeatureId; close: () => void } | null = null;
  /** Scenes by mode. */
  private readonly _battleScenes = new Map<number, BattleScene>();
  /** Modes whose battle continues behind the lobby. */
  private readonly _backgroundModes = new Set<number>();
  /** Handlers for the server's verified results, by battle ID. */
  private readonly _battleEndMap = new Map<number, VerifiedEndHandler>();

  override getModuleId(): FeatureId {
    return FeatureId.BattleEvent;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    GameModuleMgr.me.on(ModuleEvent.CLOSE, ({ data }) => this.onModuleClosed(data), this);
    ProtoSendHelper.instance.on_PushBattleEnd((verifiedEnd) => {
      const handler = this._battleEndMap.get(verifiedEnd.battleId);
      this._battleEndMap.delete(verifiedEnd.battleId);
      handler?.(verifiedEnd);
    });
    getUserGenData().onGenDataReset(this.continueBattle, this);
    this.continueBattle();
  }
  /** Does nothing, because `continueBattle` is called when the player's data has been reloaded. */
  override handleReconnect(): void {}

  /** Progress of the current battle, replays included. */
  get stage(): BattleStage {
    return this._stage;
  }
  /**
   * Takes the next step, depending on the stage. Called at each login, when a scene or result closes, and when the player
   * requests a battle too early.
   */
  private continueBattle(): void {
    const scene = this.getCurBattleScene();
    switch (this._stage) {
      case 'accepted':
        // A battle won in the tower stays open until the next one begins. Leaving it calls this method again.
        if (scene) scene.leaveBattle();
        else this.enterAcceptedBattle();
        break;
      case 'fighting':
        if (scene) this.leaveIfEndedElsewhere(scene);
        break;
      case 'none':
      case 'over':
        // An open scene sends its result itself.
        if (!scene) this.resumeBattle();
        break;
      // In the other stages, a response or the player is next.
    }
  }
  private enterAcceptedBattle(): void {
    this._stage = 'none'; // In case the battle can't be created.
    this.enterBattle(this._acceptedStartParam);
  }
  /** Leaves the battle if the player has ended it on another device. */
  private leaveIfEndedElsewhere(scene: CurrentBattle): void {
    if (scene.battleId === getGlobalGenData(PlayerValues.runningBattle)) return;
    this._stage = 'none'; // So that `close` calls `continueBattle`.
    scene.leaveBattle();
  }
  /** Sends the stored result, or restarts the battle that the server reports as running. */
  private resumeBattle(): void {
    this._stage = 'none';
    const storedResult = loadResult();
    if (storedResult) {
      this.requestVerification(storedResult);
      return;
    }
    // A reload has interrupted the battle, or the player has started it on another device.
    const hasRunningBattle = getGlobalGenData(PlayerValues.runningBattle) > 0;
    if (hasRunningBattle)
      this.requestBattle((done) => ProtoSendHelper.instance.MainLevelGetLastFightInfo(done));
  }
  /** Deletes the stored result after it was shown or rejected. */
  private finishBattle(): void {
    this._stage = 'none';
    storeResult(null);
    this.continueBattle();
  }

  /**
   * Requests a battle, as soon as the battle code has loaded. The server charges for a battle on request, so it must not
   * fail later.
   */
  requestBattle(sendRequest: (done: (reply: StartReply) => void) => void): void {
    if (this._stage === 'fighting') return;
    const isResultPending = this._stage === 'over' || this._resultScreen?.id === FeatureId.BattleResult;
    if (isResultPending) {
      showToast(PENDING_TEXT);
      this.continueBattle();
      return;
    }
    // Show the indicator again at each tap, because a lost connection closes it.
    SystemPanels.showLoading(LOADING_KEY, SystemPanels.NO_TIMEOUT);
    const isStarting = ['requested', 'accepted', 'loading'].includes(this._stage);
    if (isStarting) return;
    this._stage = 'requested';
    runAfterDeferredCode(() => sendRequest((reply) => this.onStartReply(reply)));
  }
  private onStartReply({ result, fightStartParam }: StartReply): void {
    SystemPanels.closeLoading(LOADING_KEY);
    const startParam = result === 0 ? fightStartParam.getJsonStr() : '';
    if (startParam) {
      this._stage = 'accepted';
      this._acceptedStartParam = startParam;
      storeResult(null);
      this.continueBattle();
      return;
    }
    console.warn(`挑战失败：${result} `);
    // A successful reply without a battle: the server has cancelled it after too many interruptions.
    if (result === 0) showToast('上一场战斗中断了，不计战果');
    if (result === RESULT_PENDING) showToast(PENDING_TEXT);
    this._stage = this._resultScreen ? 'resultShown' : 'none';
  }

  enterBattle(startParam: string): void {
    const config = this.readParam(startParam);
    const { battleId, modeType } = config;
    this.saveBattleStart(battleId, startParam);
    this.enter(modeType, config);
  }
  protected readParam(startParam: string): BattleConfig {
    const config: BattleConfig = JSON.parse(startParam);
    const map = BattleData.getChapterChapterMap(config.modeType, config.modeData?.chapterId ?? 1);
    // Only the biomes of the campaign have separate images for the enemy's house.
    const enemyHouse = config.modeType === ModeType.chapter ? ImagePathUtils.getEnemyHouse(map) : ENEMY_HOUSE;
    return {
      ...config,
      bgPath: ImagePathUtils.getBattleBg(map),
      pathHandler: (path) => (path === ENEMY_HOUSE ? enemyHouse : path),
      isBack: this.isBattleBackground(config.modeType),
    };
  }
  protected enter(
    mode: number,
    param: BattleConfig,
    replay: { userCtlData: UserCtlData } | null = null,
  ): void {
    let scene: BattleScene;
    try {
      scene = BattleModeFactory.buildBattleScene(mode);
    } catch (error) {
      reportError(`can't enter a battle of mode ${mode}`, error);
      return;
    }
    this._stage = 'loading';
    this._resultScreen = null;
    this._battleScenes.set(mode, scene);
    SystemPanels.showLoading(LOADING_KEY, SystemPanels.NO_TIMEOUT);
    scene.on(
      'enterSceneSucc',
      ({ data }) => {
        // After a failure, `leaveSceneSucc` follows.
        if (data.succ) this.onEntered(mode, scene);
      },
      this,
    );
    scene.on('leaveSceneSucc', () => this.close(scene), this);
    scene.dispatcher.on('BRE_battleRestart', () => this.close(scene), this);
    scene.dispatcher.on(
      'BRE_switchBackground',
      () => this.markBackground(mode, scene.battleModel.getModel('uiModel')?.isBack ?? false),
      this,
    );
    scene.enterBattle(param, replay);
  }
  /** Closes all screens but the lobby, because they would cover the battle. */
  private onEntered(mode: number, scene: BattleScene): void {
    SystemPanels.closeLoading(LOADING_KEY);
    this._stage = 'fighting';
    const openIds = GameModuleMgr.me.$cntlr.getAllOpenModuleIDs([FeatureId.Lobby]);
    for (const id of openIds) GameModuleMgr.me.closeModule(id);
    for (const panel of PanelManager.instance.loadingPanels) panel.dispose();
    this.fire('BE_START_BATTLE_EVENT', { type: mode, battleScene: scene });
  }

  private close(scene: BattleScene): void {
    const { battleId, battleEndParam: report, modeType } = scene;
    SystemPanels.closeLoading(LOADING_KEY);
    this._battleEndMap.delete(battleId);
    this.fire('BE_END_BATTLE_EVENT', scene);
    if (this._battleScenes.get(modeType) === scene) this._battleScenes.delete(modeType);
    // Without an end, the battle is resumed at the next login unless another one is requested.
    const isAborted = this._stage === 'loading' || this._stage === 'fighting';
    if (isAborted) this._stage = 'none';
    scene.dispose();
    this.fire('BE_AFTER_END_BATTLE_EVENT', {
      isWin: report?.winCampId === PLAYER_CAMP,
      isDefeat: report !== null && isPlayerDefeated(report),
      battleId,
    });
    if (!isAborted) this.continueBattle();
  }
  /** Sends the result of a battle that was left, and shows the verified result in the lobby. */
  private requestVerification({ battleId, modeType, end: report }: StoredResult): void {
    this._stage = 'over';
    const onReply = ({ result }: { result: number }): void => {
      // After a server error, the result is sent again at the next login or when the player requests a battle.
      if (result === 0 || result === SERVER_ERROR) return;
      // The server refuses the result if the player has fought on another device since then. Each tap on a battle has
      // sent the result again, so an earlier refusal may have ended this stage.
      if (this._stage === 'over') this.finishBattle();
    };
    const onVerified = (verifiedEnd: VerifiedBattleEnd): void => {
      if (this._stage !== 'over' || this.finishIfCancelled(verifiedEnd)) return;
      if (isTowerWin(modeType, report)) {
        serviceOf('ChallengeAbyssService').showVictoryToast();
        this.finishBattle();
      } else this.openResult(modeType, report, verifiedEnd.rewards);
    };
    this.sendBattelResult(battleId, report, onReply, (verifiedEnd) =>
      runAfterDeferredCode(() => onVerified(verifiedEnd)),
    );
  }
  /** Ends a battle that the server has cancelled, and tells the player. Returns false for all other battles. */
  finishIfCancelled({ winCamp }: Pick<VerifiedBattleEnd, 'winCamp'>): boolean {
    if (winCamp !== NO_WINNER) return false;
    showToast('这场战斗已失效，不计战果');
    this.finishBattle();
    return true;
  }

  getBattleScene(mode: number): CurrentBattle | undefined {
    return this._battleScenes.get(mode);
  }
  getCurBattleScene(): CurrentBattle | undefined {
    return this._battleScenes.values().next().value;
  }
  isBattleBackground(mode: number): boolean {
    return this._backgroundModes.has(mode);
  }
  private markBackground(mode: number, isBack: boolean): void {
    if (isBack) this._backgroundModes.add(mode);
    else this._backgroundModes.delete(mode);
  }
  /** Returns whether a battlefield covers the lobby. A battle that is still loading doesn't. */
  hasBattleForeground(): boolean {
    const modes = [...this._battleScenes.keys()];
    return this._stage !== 'loading' && modes.some((mode) => !this.isBattleBackground(mode));
  }
  /** Always true, because the server prevents players from starting battles too fast. */
  checkCanEnterPveBattle(): boolean {
    return true;
  }

  /** Stores the result until the server has verified it, and sends it to the server. */
  sendBattelResult(
    battleId: number,
    report: BattleReport,
    onReply: (reply: { result: number }) => void,
    onVerified: VerifiedEndHandler,
  ): void {
    const scene = this.getCurBattleScene();
    // Without a scene, the result is the stored one.
    if (scene) storeResult({ battleId, modeType: scene.modeType, end: report });
    this._stage = 'over';
    this._battleEndMap.set(battleId, onVerified);
    const compressedEnd = new GZipInfoData().setJsonStr(JSON.stringify(report));
    ProtoSendHelper.instance.PveBattleEnd(compressedEnd, onReply);
  }

  /**
   * Shows the result of a battle. After a victory in the tower, the screen of the tower opens instead, and the battle
   * stays behind it until this screen closes or the next battle begins.
   */
  showPveResultPanel(mode: number, scene: BattleScene, rewards: string, close: () => void): void {
    const { battleEndParam, battleId } = scene;
    const report = battleEndParam!;
    this.saveBattleEnd(battleId, report);
    if (isTowerWin(mode, report))
      this.openResultPage(FeatureId.ChallengeAbyss, close, { battleId, closeBattle: close });
    else this.openResult(mode, report, rewards, close);
  }
  private openResult(
    type: number,
    report: BattleReport,
    rewards: string,
    callback: () => void = () => {},
  ): void {
    this.openResultPage(FeatureId.BattleResult, callback, {
      type,
      rewards: BonusWrapper.parseOrEmpty(rewards),
      endTime: report.endTime,
      houseHpPer: report.houseHpPer,
      win: hasWon(report),
      callback,
      star: report.battleExtraInfo.star,
      rogueJobSkillCards: report.rogueJobSkillCards,
      record: report.record,
      isDoubled: loadResult()?.isDoubled,
    });
  }
  /** Opens a screen with the result. `close` is called when it closes, or immediately if it can't be opened. */
  private openResultPage<Name extends ScreenName>(
    id: FeatureIdOf<Name>,
    close: () => void,
    ...data: ScreenArgs<Name>
  ): void {
    this._stage = 'resultShown';
    this._resultScreen = { id, close };
    if (!GameModuleMgr.me.openModule(id, ...data)) this.onModuleClosed(id);
  }
  /** Leaves the battle when the screen with its result closes, also on reconnect. */
  private onModuleClosed(id: FeatureId): void {
    if (id !== this._resultScreen?.id) return;
    const { close } = this._resultScreen;
    this._resultScreen = null;
    close();
    if (this._stage === 'resultShown') this.finishBattle();
  }
  /** Stores that the player has watched the ad, so that a reload can't lose the doubled reward. */
  storeDoubledReward(): void {
    const result = loadResult();
    // The next battle may have begun during the ad.
    if (result) storeResult({ ...result, isDoubled: true });
  }

  // All below is unused so far, meant for screens that access a battle by its mode, or send it to the background.
  isBattleIng(mode: number): boolean {
    return this._battleScenes.has(mode);
  }
  getBattleTypeByBattleScene(scene: BattleScene): number {
    return [...this._battleScenes].find(([, other]) => other === scene)?.[0] ?? -1;
  }
  setBattleBackground(mode: number, isBack: boolean): void {
    this.markBackground(mode, isBack);
    this.getBattleScene(mode)?.dispatcher.fire('BRE_trySwitchBackground', { isBack });
  }
}
