// Creates the battle screen, and updates its title, time and buttons.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import { battleDebug } from '../../../battle/define/battleDebug';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../../battle/model/battleGeneralUtils';
import { getSettingNumbers } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { ChapterData } from '../../../data/levelData';
import { ModeType } from '../../../data/modeType';
import { LayerManager } from '../../../framework/panels/layerManager';
import { AUE_PANEL_REMOVED, PanelManager } from '../../../framework/panels/panelManager';
import { serviceOf } from '../../registry/serviceMgr';
import { BattleUIMain } from '../../ui/BattleUI';
import { itemUrl } from '../../utils/itemUrl';
import { PlatformUtils } from '../../utils/platformUtils';
import { showToast } from '../../utils/toasts';
import { B_BattleUIMain, type MainScreenCntlr } from '../hud/mainScreen';
import { formatFloorName } from '../hud/panels';
import { BattleViewPlugin } from '../viewPlugin';

/** Base class for plugins that update the battle screen. */
export abstract class ScreenPlugin extends BattleViewPlugin {
  protected get screen(): MainScreenCntlr {
    return B_BattleUIMain.of(this.ui.getBattleUI()!);
  }
  protected get isChapter(): boolean {
    const { modeType } = this.getEnterParam();
    return modeType === ModeType.chapter;
  }
  protected get chapterId(): number {
    return this.getEnterParam().modeData?.chapterId ?? 0;
  }
  /** Floor of the tower. */
  protected get floor(): number {
    return this.getEnterParam().modeData?.floor ?? 1;
  }
  /** Progress in percent. At 100, the last monsters appear. */
  protected get progress(): number {
    const time = Math.max(0, this._recordModel.battleRecordTime);
    return Math.floor((time / this._roleModel.roleRefreshTime) * 100);
  }
}

/** Creates the screen of the battle, and fits it to the stage. */
export class BattleUIInitPlugin extends ScreenPlugin {
  override onActive(): void {
    const main = BattleUIMain.createInstance();
    if (!main) return;
    this.ui.setBattleUI(main);
    this.ui.addUIView('sceneUI', main.displayObject);
    this.screen.setBattleMode(this.getEnterParam().modeType);
    this.onResize();
    super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    LayerManager.instance.stage[method]('resize', this.onResize, this);
  }
  private onResize(): void {
    const { x, y } = this.ui.getSceneUI();
    this.screen.setBattleArea(x, y, FIELD_WIDTH, FIELD_HEIGHT);
  }
}

/** Shows the title, the elapsed time and the progress of the battle. */
abstract class BattleUITextPlugin extends ScreenPlugin {
  protected abstract getTitleName(): string;
  /** Returns whether pause, speed and the leader's skills are shown. */
  protected getShowOtherBtn(): boolean {
    return true;
  }
  override onActive(): void {
    super.onActive();
    this.screen.updateCopy(this.getTitleName());
    this.screen.showOtherBtn(this.getShowOtherBtn());
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    const seconds = Math.ceil(Math.max(0, this._recordModel.battleRecordTime) / 1000);
    this.screen.updateTime(Math.floor(seconds / 60), seconds % 60);
    this.screen.updateProgress(this.progress);
  }
}

export class BattleNormalUITextPlugin extends BattleUITextPlugin {
  protected override getTitleName(): string {
    return ChapterData.getChapterInfoById(this.chapterId).name;
  }
  /** The first battle, which is part of the tutorial, has the ID 0 and no buttons. */
  protected override getShowOtherBtn(): boolean {
    return this.chapterId > 0;
  }
}
/** For the tower ("abyss"). */
export class BattleAbyssmUITextPlugin extends BattleUITextPlugin {
  protected override getTitleName(): string {
    return formatFloorName(this.floor);
  }
}

/** Column of the general settings with the speeds of battles. */
const SPEEDS_COLUMN = 'keyType';
/** Key of the pause while the player buys the privilege card. */
const PURCHASE_PAUSE = 'buying';
/** Returns the number of open dialogs. Loading indicators don't count. */
const countDialogs = (): number =>
  PanelManager.instance.panels.filter(({ panel }) => !panel.isIndicator).length;

/** Buttons for pause, help and battle speed. Higher speeds require the privilege card. */
export class BattleUIBtnControlBasePlugin extends ScreenPlugin {
  private _speeds: number[] = [];
  /** Number of open dialogs before the card was offered. The battle resumes when no more than these are open. */
  private _dialogCount = 0;

  override onActive(): void {
    super.onActive();
    const speeds = getSettingNumbers(SPEEDS_COLUMN);
    // The allowed speeds are the first `maxSpeedRatio` ones.
    const { maxSpeedRatio: speedCount = 0 } = this.getEnterParam().modeData ?? {};
    this._speeds = speeds.slice(0, Math.max(1, speedCount));
    if (this._speeds.length === 0) this._speeds = [1];
    // Levels that the player hasn't passed start at normal speed, all other battles at the highest one.
    this.setSpeed(this.isChapter && !this.isCleared ? this._speeds[0] : this._speeds.at(-1)!);
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    const screen = this.ui.getBattleUI();
    const clickMethod = isOn ? 'onClick' : 'offClick';
    screen?.btn_pause[clickMethod](this.onPause, this);
    screen?.btn_helper[clickMethod](this.openInfoPanel, this);
    screen?.btn_speed[clickMethod](this.switchSpeed, this);
    const battleService = serviceOf('BattleEventService');
    battleService[method]('BE_CLOSE_BUY_PRIVILEGE_CARD_MODULE', this.onPrivilegeCardClosed, this);
    battleService[method]('BACK_PRESSED', this.onBackRequest, this);
  }
  private get isCleared(): boolean {
    return this.chapterId <= serviceOf('LevelService').getCurrLevel();
  }
  private setSpeed(speed: number): void {
    const screen = this.ui.getBattleUI();
    if (screen) screen.btn_speed.icon = itemUrl(`BattleUI/speed_${speed}`);
    this._infoModel.setSpeedUpState(speed);
    this._clockModel.setTimeScale(speed * battleDebug.maxScaleSpeed);
  }

  private onPause(): void {
    this.dispatcher.fire('UE_showBattlePause');
  }
  /** Closes the open panel. If there is none, opens the pause panel, unless the battle has ended. */
  private onBackRequest(): void {
    // The plugin of an open panel closes it, and sets `closed` to true.
    const request = { closed: false };
    this.dispatcher.fire('UE_closeBattlePanel', request);
    // The first battle has no pause button.
    if (!request.closed && this.ui.getBattleUI()?.btn_pause.visible) this.onPause();
  }
  private openInfoPanel(): void {
    this.dispatcher.fire('UE_showBattleHelper', { mgrClock: true });
  }
  private switchSpeed(): void {
    if (this._recordModel.hasBattleEnd) return;
    if (this._speeds.length >= 2) {
      const index = this._speeds.indexOf(this._infoModel.getSpeedUpState());
      this.setSpeed(this._speeds[(index + 1) % this._speeds.length]);
    } else if (!this.isChapter || this.isCleared) this.offerPrivilegeCard();
    else if (PlatformUtils.curCanPay()) showToast('通关且开通特权月卡后开启加速');
  }
  /** Pauses the battle and offers the privilege card, which unlocks higher speeds. */
  private offerPrivilegeCard(): void {
    if (!PlatformUtils.curCanPay()) return;
    if (!serviceOf('ModuleOpenService').tryModuleOpen(FeatureId.PrivilegeCard, /* showTip */ true)) return;
    this._clockModel.pause(PURCHASE_PAUSE);
    this._dialogCount = countDialogs();
    serviceOf('BattleEventService').fire('BE_OPEN_BUY_PRIVILEGE_CARD');
  }
  private onPrivilegeCardClosed({ data }: AppEvent<{ buySucc: boolean }>): void {
    PanelManager.instance.on(AUE_PANEL_REMOVED, this.resume, this);
    // Wait a frame, because a thank-you dialog follows a purchase.
    EnterFrameDispatcher.instance.callNextFrame(() => this.resume());
    if (!data.buySucc) return;
    this._speeds = getSettingNumbers(SPEEDS_COLUMN);
    this.switchSpeed();
  }
  /** Resumes the battle when all dialogs of the purchase are closed. */
  private resume(): void {
    if (!this.hasDisposed() && countDialogs() > this._dialogCount) return;
    PanelManager.instance.off(AUE_PANEL_REMOVED, this.resume, this);
    this._clockModel.resume(PURCHASE_PAUSE);
  }
}
