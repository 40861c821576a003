import { BattleModeFactory } from '../../../btcore/scene/battleCommands';
import { type BattleScene, SceneEvent } from '../../../btcore/scene/battleScene';
import { BonusWrapper } from '../../../framework/base/bonus';
import { reportError } from '../../../framework/base/report';
import { GZipInfoData } from '../../../projectCore/info/gzipInfoData';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { ModeType } from '../../battle/mode/pveCommands';
import { BattleData } from '../../data/levelData';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const BattleEvent = {
  /** { type, battleScene } */
  START: 'BE_START_BATTLE_EVENT',
  /** The mode: the result is on its way to the server. */
  OVER: 'BE_OVER_BATTLE_EVENT',
  /** The scene, before it goes. */
  END: 'BE_END_BATTLE_EVENT',
  /** { isWin, battleId } */
  AFTER_END: 'BE_AFTER_END_BATTLE_EVENT',
  PICK: 'BE_ROGUE_EVENT_PICK_INDEX',
} as const;

interface Verdict {
  result: number;
  battleId: number;
  rewards: string;
  winCamp: number;
}
type VerdictHandler = (verdict: Verdict) => void;

const LOBBY = 100;
const RESULT = 10201;
const TOWER = 10361;

/** The client's side of every battle, from the server's start parameter to the screen with the result. */
export class BattleEventService extends ServiceBaseWithReconnect {
  /** One battle of each mode at most. */
  private readonly _battleScenes = new Map<number, BattleScene>();
  private readonly _background = new Set<number>();
  /** Battles that wait for the server's verdict. */
  private readonly _battleEndMap = new Map<number, VerdictHandler>();

  override getModuleId(): number {
    return 10200;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    ProtoSendHelper.instance.on_PushBattleEnd((verdict) => {
      const handler = this._battleEndMap.get(verdict.battleId);
      this._battleEndMap.delete(verdict.battleId);
      handler?.(verdict);
    });
  }

  enterBattle(text: string): void {
    const param = JSON.parse(text);
    const mode: number = param.modeType;
    param.bgPath = ImagePathUtils.getBattleBg(
      BattleData.getChapterChapterMap(mode, param.modeData?.chapterId ?? 1),
    );
    param.isBack = this.isBattleBackground(mode);
    let scene: BattleScene;
    try {
      scene = BattleModeFactory.buildBattleScene(mode);
    } catch (error) {
      reportError(`can't enter a battle of mode ${mode}`, error);
      return;
    }
    this._battleScenes.set(mode, scene);
    scene.on(
      SceneEvent.ENTERED,
      () => {
        const open = GameModuleMgr.me.$cntlr.getAllOpenModuleIDs([LOBBY]);
        for (const id of open) GameModuleMgr.me.closeModule(id);
        this.fire(BattleEvent.START, { type: mode, battleScene: scene });
      },
      this,
    );
    scene.on(SceneEvent.LEFT, () => this.close(scene), this);
    scene.enterBattle(param);
  }

  private close(scene: BattleScene): void {
    const { battleId, battleEndParam, modeType } = scene;
    this._battleEndMap.delete(battleId);
    const isWin = battleEndParam?.winCampId === 1;
    this.fire(BattleEvent.END, scene);
    if (this._battleScenes.get(modeType) === scene) this._battleScenes.delete(modeType);
    scene.dispose();
    this.fire(BattleEvent.AFTER_END, { isWin, battleId });
  }

  isBattleIng(mode: number): boolean {
    return this._battleScenes.has(mode);
  }
  getBattleScene(mode: number): BattleScene | undefined {
    return this._battleScenes.get(mode);
  }
  getBattleTypeByBattleScene(scene: BattleScene): number {
    return [...this._battleScenes].find(([, other]) => other === scene)?.[0] ?? -1;
  }
  getCurBattleScene(): BattleScene | undefined {
    return this._battleScenes.values().next().value;
  }
  isBattleBackground(mode: number): boolean {
    return this._background.has(mode);
  }
  setBattleBackground(mode: number, isBack: boolean): void {
    if (isBack) this._background.add(mode);
    else this._background.delete(mode);
    this.getBattleScene(mode)?.dispatcher.fire('BRE_trySwitchBackground', { isBack });
  }
  hasBattleForeground(): boolean {
    return [...this._battleScenes.keys()].some((mode) => !this.isBattleBackground(mode));
  }
  /** The server keeps players from starting battles in a row. */
  checkCanEnterPveBattle(): boolean {
    return true;
  }

  sendBattelResult(
    battleId: number,
    endParam: object,
    onReply: (reply: { result: number }) => void,
    onVerdict: VerdictHandler,
  ): void {
    this._battleEndMap.set(battleId, onVerdict);
    const block = new GZipInfoData().setJsonStr(JSON.stringify(endParam));
    ProtoSendHelper.instance.PveBattleEnd(block, onReply);
  }

  /** A won battle of the tower stays open until the next one begins. */
  showPveResultPanel(mode: number, scene: BattleScene, rewards: string, close: () => void): void {
    const { battleEndParam: end, battleId } = scene;
    const win = end.battleExtraInfo.winCampId === 1;
    const shown =
      mode === ModeType.tower && win
        ? GameModuleMgr.me.openModule(TOWER, { battleId, closeBattle: close })
        : GameModuleMgr.me.openModule(RESULT, {
            type: mode,
            rewards: BonusWrapper.parseFromString(rewards, true),
            endTime: end.endTime,
            houseHpPer: end.houseHpPer,
            win,
            callback: close,
            star: end.battleExtraInfo.star,
            rogueJobSkillCards: end.rogueJobSkillCards,
            record: end.record,
          });
    if (!shown) close();
  }
}
