import { BonusWrapper } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import type { FeatureId } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { SERVER_ERROR } from '../../../base/wire';
import type { UserCtlData } from '../../../battle/core/record/recordModelBase';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import type { BattleScene } from '../../../battle/core/scene/battleScene';
import { isPlayerDefeated, PLAYER } from '../../../battle/define/camps';
import type { BattleEnterParam } from '../../../battle/define/enterParam';
import type { BattleEnd } from '../../../battle/model/recordModel';
import { Global } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { BattleData, NO_WINNER, RESULT_PENDING } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { PanelManager } from '../../../framework/panels/panelManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { afterCodeLoaded } from '../../framework/deferredCode';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { getGlobalGenData } from '../../framework/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showTip } from '../../utils/tips';
import { BattleRecovery } from './battleRecovery';
import { BattleReplays, type CurrentBattle } from './battleReplays';

export interface Verdict {
  result: number;
  battleId: number;
  rewards: string;
  winCamp: number;
}
interface StartReply {
  result: number;
  fightStartParam: GZipInfoData;
}
/** Progress of the player's current battle, until its result dialog closes. */
export type BattleStage = 'none' | 'requested' | 'granted' | 'loading' | 'fighting' | 'over' | 'shown';
type VerdictHandler = (verdict: Verdict) => void;

const hasWon = (end: BattleEnd): boolean => end.battleExtraInfo.winCampId === PLAYER;
export const isTowerWin = (mode: number, end: BattleEnd): boolean => mode === ModeType.tower && hasWon(end);

const ENEMY_HOUSE = ImagePathUtils.getEnemyHouse('');

/** Name of the sign that turns between the press and the battle. */
const LOADING_KEY = 'battle';

/** The client's side of every battle, from the server's start parameter to the screen with the result. */
export class BattleEventService extends BattleReplays {
  /** "BE" stands for this service here; on the dispatcher of a battle it means buffs. */
  declare readonly fires: ServiceBaseWithReconnect['fires'] & {
    BE_START_BATTLE_EVENT: { type: number; battleScene: BattleScene };
    /** A battle of this mode is over, and its result is on the way to the server. */
    BE_OVER_BATTLE_EVENT: number;
    /** The battle ends; its scene is still there. */
    BE_END_BATTLE_EVENT: CurrentBattle;
    BE_AFTER_END_BATTLE_EVENT: { isWin: boolean; isBeaten: boolean; battleId: number };
    BE_ROGUE_EVENT_PICK_INDEX: { cfg: { id: number } };
    /** The player has pressed "back", with no window over the battle. */
    BE_BACK: null;
    BE_OPEN_BUY_PRIVILEGE_CARD: null;
    BE_CLOSE_BUY_PRIVILEGE_CARD_MODULE: { buySucc: boolean };
  };
  /** The battles by their mode, one of each at most. */
  private readonly _battleScenes = new Map<number, BattleScene>();
  private readonly _background = new Set<number>();
  /** The server has been asked for a battle and hasn't answered yet. */
  private _asked = false;
  /** Enters the battle that the server has begun, once the result of the last one was read. */
  private _next: (() => void) | null = null;
  /** The battle that the player sees. */
  private _entered: BattleScene | null = null;
  /** Battles that wait for the server's verdict. */
  private readonly _battleEndMap = new Map<number, VerdictHandler>();
  private _note!: BattleRecovery;
  /** The screen that lies over a battle which has ended. */
  private _shown: { id: number; scene: BattleScene; close: () => void } | null = null;

  override getModuleId(): FeatureId {
    return ModuleId.BattleEvent;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    GameModuleMgr.me.on(ModuleEvent.OPEN, this.onModuleOpened, this);
    GameModuleMgr.me.on(ModuleEvent.CLOSE, this.onModuleClosed, this);
    ProtoSendHelper.instance.on_PushBattleEnd((verdict) => {
      const handler = this._battleEndMap.get(verdict.battleId);
      this._battleEndMap.delete(verdict.battleId);
      handler?.(verdict);
    });
    // Phones load a page anew that was in the background, and players close it.
    this._note = new BattleRecovery();
    this._note.restore((lost) => {
      if (lost === getGlobalGenData(Global.battle))
        afterCodeLoaded(() => showTip('上一场战斗中断了，不计战果'));
    });
  }

  /**
   * Asks the server for a battle, but only for one at a time: not while another one is asked for, on its way or going
   * on. It waits for the code of battles first: else the player might pay for nothing.
   */
  requestBattle(
    ask: (done: (reply: StartReply) => void) => void,
    begin = (param: string): void => this.enterBattle(param),
  ): void {
    if (this._entered && this._entered !== this._shown?.scene) return;
    // The sign is shown even if the battle was asked for already: a lost connection may have taken it away.
    SystemPanels.showLoading(LOADING_KEY, -1);
    const loads = [...this._battleScenes.values()].some((scene) => scene !== this._shown?.scene);
    if (this._asked || loads) return;
    this._asked = true;
    afterCodeLoaded(() =>
      ask(({ result, fightStartParam }) => {
        this._asked = false;
        SystemPanels.closeLoading(LOADING_KEY);
        if (result === 0) {
          this._next = () => begin(fightStartParam.getJsonStr() ?? '{}');
          // The verdict on the last battle may have come just before.
          if (!GameModuleMgr.me.isOpen(ModuleId.BattleResult)) this.runDeferred();
          return;
        }
        console.warn(`挑战失败：${result} `);
        if (result === RESULT_PENDING) showTip('上一场战斗还在结算，请稍候');
      }),
    );
  }
  private runDeferred(): void {
    const next = this._next;
    this._next = null;
    next?.();
  }
  /** Progress of the current battle, replays included. */
  get stage(): BattleStage {
    if (this._asked) return 'requested';
    if (this._shown || GameModuleMgr.me.isOpen(ModuleId.BattleResult)) return 'shown';
    if (this._next) return 'granted';
    if (this.awaitsResult) return 'over';
    if (this._entered) return 'fighting';
    return this._battleScenes.size > 0 ? 'loading' : 'none';
  }
  /** Whether a battle is asked for, on its way or on the screen. */
  get hasBattle(): boolean {
    return this._asked || this.hasBattleForeground();
  }
  /** The same, but also true for a battle in the background, and until its result has been seen. */
  get isFighting(): boolean {
    const hasResult = this.awaitsResult || GameModuleMgr.me.isOpen(ModuleId.BattleResult);
    return this._asked || this._battleScenes.size > 0 || hasResult;
  }
  /** A battle has ended, also before this page was there, and its result hasn't been seen. */
  get awaitsResult(): boolean {
    return Boolean(this._note.battle?.end);
  }
  get hasEntered(): boolean {
    return this._entered !== null;
  }
  protected override onGetAllData(): void {
    this.resendResult();
  }

  enterBattle(text: string): void {
    const param = this.readParam(text);
    const { battleId, modeType } = param;
    this.saveStart(battleId, text);
    this._note.battle = { battleId, modeType };
    this.enter(modeType, param);
  }
  protected readParam(text: string): BattleEnterParam {
    const param: BattleEnterParam = JSON.parse(text);
    const map = BattleData.getChapterChapterMap(param.modeType, param.modeData?.chapterId ?? 1);
    // Only the lands of the campaign have castles of their own.
    const castle = param.modeType === ModeType.chapter ? ImagePathUtils.getEnemyHouse(map) : ENEMY_HOUSE;
    return {
      ...param,
      bgPath: ImagePathUtils.getBattleBg(map),
      pathHandler: (path) => (path === ENEMY_HOUSE ? castle : path),
      isBack: this.isBattleBackground(param.modeType),
    };
  }
  protected enter(
    mode: number,
    param: BattleEnterParam,
    replay: { userCtlData: UserCtlData } | null = null,
  ): void {
    let scene: BattleScene;
    try {
      scene = BattleModeFactory.buildBattleScene(mode);
    } catch (error) {
      reportError(`can't enter a battle of mode ${mode}`, error);
      return;
    }
    this._battleScenes.set(mode, scene);
    SystemPanels.showLoading(LOADING_KEY, -1);
    scene.on(
      'enterSceneSucc',
      () => {
        SystemPanels.closeLoading(LOADING_KEY);
        this._entered = scene;
        const open = GameModuleMgr.me.$cntlr.getAllOpenModuleIDs([ModuleId.Lobby]);
        for (const id of open) GameModuleMgr.me.closeModule(id);
        // Panels that are still on their way would cover the battle.
        for (const panel of PanelManager.instance.loadingPanels) panel.dispose();
        this.fire('BE_START_BATTLE_EVENT', { type: mode, battleScene: scene });
      },
      this,
    );
    scene.on('leaveSceneSucc', () => this.close(scene), this);
    scene.dispatcher.on('BRE_battleRestart', () => this.close(scene), this);
    scene.dispatcher.on(
      'BRE_switchBackground',
      () => this.markBackground(mode, scene.battleModel.getModel('uiModel')?.isHelperEnabled === false),
      this,
    );
    scene.enterBattle(param, replay);
  }

  private close(scene: BattleScene): void {
    const { battleId, battleEndParam, modeType } = scene;
    SystemPanels.closeLoading(LOADING_KEY);
    this._battleEndMap.delete(battleId);
    const isWin = battleEndParam?.winCampId === PLAYER;
    this.fire('BE_END_BATTLE_EVENT', scene);
    if (this._battleScenes.get(modeType) === scene) this._battleScenes.delete(modeType);
    if (this._entered === scene) this._entered = null;
    scene.dispose();
    const outcome = { isWin, isBeaten: Boolean(battleEndParam) && isPlayerDefeated(battleEndParam) };
    this.fire('BE_AFTER_END_BATTLE_EVENT', { ...outcome, battleId });
    this.resendResult();
  }
  /**
   * Asks for the result of a battle that was left, also by an earlier page. The server still pays, and the player sees
   * it in the lobby.
   */
  private resendResult(): void {
    const { battleId, modeType, end } = this._note.battle ?? {};
    if (!battleId || !modeType || !end || this.getBattleScene(modeType)?.battleId === battleId) return;
    this.sendBattelResult(
      battleId,
      end,
      // The player has fought elsewhere since then.
      ({ result }) => result !== 0 && result !== SERVER_ERROR && this.clearBattle(battleId),
      (verdict) =>
        afterCodeLoaded(() => {
          if (this._note.battle?.battleId !== battleId || !this.checkValid(verdict)) return;
          if (isTowerWin(modeType, end)) this.clearBattle(battleId);
          else this.openResult(modeType, end, verdict.rewards);
        }),
    );
  }
  private clearBattle(battleId: number): void {
    if (this._note.battle?.battleId === battleId) this._note.battle = null;
  }
  /** Whether the battle counts. If it doesn't, the player is told so. */
  checkValid({ battleId, winCamp }: Pick<Verdict, 'battleId' | 'winCamp'>): boolean {
    if (winCamp !== NO_WINNER) return true;
    this.clearBattle(battleId);
    showTip('这场战斗已失效，不计战果');
    return false;
  }

  getBattleScene(mode: number): CurrentBattle | undefined {
    return this._battleScenes.get(mode);
  }
  getCurBattleScene(): CurrentBattle | undefined {
    return this._battleScenes.values().next().value;
  }
  isBattleBackground(mode: number): boolean {
    return this._background.has(mode);
  }
  private markBackground(mode: number, isBack: boolean): void {
    this._background[isBack ? 'add' : 'delete'](mode);
  }
  hasBattleForeground(): boolean {
    return [...this._battleScenes.keys()].some((mode) => !this.isBattleBackground(mode));
  }
  /** Always true here: the server itself keeps players from starting battles too fast. */
  checkCanEnterPveBattle(): boolean {
    return true;
  }

  sendBattelResult(
    battleId: number,
    end: BattleEnd,
    onReply: (reply: { result: number }) => void,
    onVerdict: VerdictHandler,
  ): void {
    const { battle } = this._note;
    if (battle?.battleId === battleId && !battle.end) this._note.battle = { ...battle, end };
    this._battleEndMap.set(battleId, onVerdict);
    const block = new GZipInfoData().setJsonStr(JSON.stringify(end));
    ProtoSendHelper.instance.PveBattleEnd(block, onReply);
  }

  /**
   * Shows the result of a battle. After a victory in the tower this is the tower's own page, and the battle stays
   * behind it until the page closes or the next battle begins.
   */
  showPveResultPanel(mode: number, scene: BattleScene, rewards: string, close: () => void): void {
    const { battleEndParam: end, battleId } = scene;
    this.saveEnd(battleId, end);
    const id = isTowerWin(mode, end) ? ModuleId.ChallengeAbyss : ModuleId.BattleResult;
    this._shown = { id, scene, close };
    const shown =
      id === ModuleId.ChallengeAbyss
        ? GameModuleMgr.me.openModule(id, { battleId, closeBattle: close })
        : this.openResult(mode, end, rewards, close);
    if (!shown) close();
  }
  private openResult(
    type: number,
    end: BattleEnd,
    rewards: string,
    callback: () => void = () => {},
  ): boolean {
    return GameModuleMgr.me.openModule(ModuleId.BattleResult, {
      type,
      rewards: BonusWrapper.parseFromString(rewards, true),
      endTime: end.endTime,
      houseHpPer: end.houseHpPer,
      win: hasWon(end),
      callback,
      star: end.battleExtraInfo.star,
      rogueJobSkillCards: end.rogueJobSkillCards,
      record: end.record,
    });
  }
  private onModuleOpened({ data }: AppEvent<number>): void {
    const isResult = data === ModuleId.BattleResult || data === this._shown?.id;
    if (isResult && this._note.battle?.end) this._note.battle = null;
  }
  /** Leaves a battle that has ended when the page over it is closed, also by a lost connection. */
  private onModuleClosed({ data }: AppEvent<number>): void {
    if (data === ModuleId.BattleResult) this.runDeferred();
    if (data !== this._shown?.id) return;
    const { scene, close } = this._shown!;
    this._shown = null;
    if (this.getBattleScene(scene.modeType) === scene) close();
  }

  // Unused so far: for screens that ask for a battle by its mode, or send it to the background.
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
