// Panels that pause the battle while they are open.

import type { AppEvent } from '../../../base/events';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { InputType } from '../../../battle/mode/playerInputs';
import { ChallengeAbyssData, ChapterData, getRewardLevel } from '../../../data/levelData';
import { splitList } from '../../../data/tables';
import { LayerManager } from '../../../framework/panels/layerManager';
import { getUserGenData } from '../../registry/serviceMgr';
import { BattleHelperMain, BattlePauseMain } from '../../ui/BattleUI';
import { type B_BattleHelperMain, type B_BattlePauseMain, formatFloorName } from '../hud/panels';
import { INFO_PANEL, PAUSE_PANEL } from '../pauseReasons';
import { ScreenPlugin } from './screenPlugins';

/** Opens and closes a panel, and resumes the battle afterwards if it was paused for the panel. */
abstract class PanelPlugin<P extends B_BattleHelperMain | B_BattlePauseMain> extends ScreenPlugin {
  protected _panel: P | null = null;
  protected abstract readonly pauseReason: string;
  protected abstract create(): P | null;
  protected abstract fillPanel(panel: P): void;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_closeBattlePanel', this.onCloseRequest, this);
  }
  private onCloseRequest({ data }: AppEvent<{ closed: boolean }>): void {
    // Tells the sender whether a panel was open.
    data.closed ||= this._panel !== null;
    this.close(/* leavesBattle */ false);
  }
  /**
   * Opens the panel, unless it is already open or the battle has ended, because the result follows in a moment.
   * `pausesClock` is false if the battle is paused for another reason.
   */
  protected open(pausesClock: boolean): void {
    if (this._panel || this._recordModel.hasBattleEnd) return;
    const panel = this.create();
    if (!panel) return;
    if (pausesClock) this._clockModel.pause(this.pauseReason);
    this._panel = panel;
    this.onResize();
    this.fillPanel(panel);
    panel.cntlr.setCloseCB((leavesBattle: boolean) => this.close(leavesBattle));
    this.ui.addUIView('sceneUI', panel.displayObject);
    LayerManager.instance.stage.on('resize', this.onResize, this);
  }
  protected close(_leavesBattle: boolean): void {
    if (!this._panel) return;
    this.removePanel();
    // Has no effect if the panel didn't pause the clock.
    this._clockModel.resume(this.pauseReason);
  }
  private removePanel(): void {
    const panel = this._panel;
    this._panel = null;
    LayerManager.instance.stage.off('resize', this.onResize, this);
    panel?.dispose();
  }
  private onResize(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._panel?.setSize(logicWidth, logicHeight);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this.removePanel();
    super.dispose();
  }
}

/** Information panel with the monsters of the level, picked cards, damage statistics, and records of other players. */
abstract class BattleHelperBasePlugin extends PanelPlugin<B_BattleHelperMain> {
  protected override readonly pauseReason = INFO_PANEL;
  protected abstract setBattleMonster(panel: B_BattleHelperMain): void;

  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('UE_showBattleHelper', this.onShow, this);
  }
  private onShow({ data }: AppEvent<{ mgrClock: boolean }>): void {
    this.open(data.mgrClock);
  }
  protected override create(): B_BattleHelperMain | null {
    return BattleHelperMain.createInstance() as B_BattleHelperMain | null;
  }
  protected override fillPanel(panel: B_BattleHelperMain): void {
    this.setBattleMonster(panel);
    const { cntlr } = panel;
    cntlr.setRogueSkillData(this._rogueModel.rogueJobSkillCards);
    cntlr.setHeroStatData(this._recordModel.getRecord());
    cntlr.setStrategyData(this.isChapter, this.chapterId);
  }
}
export class BattleNormalHelperPlugin extends BattleHelperBasePlugin {
  protected override setBattleMonster({ cntlr }: B_BattleHelperMain): void {
    cntlr.setMonster(splitList(ChapterData.getChapterInfoById(this.chapterId).showMonster));
  }
}
/** For the tower ("abyss"). */
export class BattleAbyssmHelperPlugin extends BattleHelperBasePlugin {
  protected override setBattleMonster({ cntlr }: B_BattleHelperMain): void {
    cntlr.setMonster(ChallengeAbyssData.getCommonMonsters(this.chapterId).map(String));
  }
}

/** Pause panel with the rewards so far, and a button for leaving the battle. */
abstract class BattlePauseBasePlugin extends PanelPlugin<B_BattlePauseMain> {
  protected override readonly pauseReason = PAUSE_PANEL;
  protected abstract setCopyName(panel: B_BattlePauseMain): void;
  /** Shows the rewards for the progress so far. */
  protected abstract setBattleReward(panel: B_BattlePauseMain): void;

  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('UE_showBattlePause', this.onShow, this);
  }
  private onShow(): void {
    this.open(/* pausesClock */ true);
  }
  protected override create(): B_BattlePauseMain | null {
    return BattlePauseMain.createInstance() as B_BattlePauseMain | null;
  }
  protected override fillPanel(panel: B_BattlePauseMain): void {
    this.setCopyName(panel);
    panel.cntlr.setProgress(this.progress);
    this.setBattleReward(panel);
  }
  protected override close(leavesBattle: boolean): void {
    if (!this._panel) return;
    super.close(leavesBattle);
    if (leavesBattle)
      this.dispatcher.fire('BUCE_tryTriggerBtn', {
        campId: PLAYER_CAMP,
        btnType: InputType.leave,
        btnParam: 0,
      });
  }
}
export class BattleNormalPausePlugin extends BattlePauseBasePlugin {
  protected override setCopyName({ cntlr }: B_BattlePauseMain): void {
    cntlr.setCopyName(ChapterData.getChapterInfoById(this.chapterId).name);
  }
  protected override setBattleReward({ cntlr }: B_BattlePauseMain): void {
    const rewardLevel = getRewardLevel(getUserGenData(), this.chapterId);
    const reward = ChapterData.getChapterReward(rewardLevel, this._rogueModel.reachedWave);
    cntlr.setReward(reward.getAllBonuses());
  }
}
/** For the tower ("abyss"). */
export class BattleAbyssmPausePlugin extends BattlePauseBasePlugin {
  protected override setCopyName({ cntlr }: B_BattlePauseMain): void {
    cntlr.setCopyName(formatFloorName(this.floor));
  }
  protected override setBattleReward({ cntlr }: B_BattlePauseMain): void {
    const { maxFloor = 0 } = this.getEnterParam().modeData ?? {};
    // Only floors above the player's record are rewarded.
    const newFloorCount = Math.max(0, this.floor - maxFloor);
    const reward = ChallengeAbyssData.getChapterReward(newFloorCount);
    cntlr.setReward(reward?.getAllBonuses() ?? []);
  }
}
