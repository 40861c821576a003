// Plays battles in a loop, replays each headless, and compares the results: a test that can run overnight.
// The loop runs while `battleDebug.isAI` is true.

import type { AppEvent } from '../../../base/events';
import { battleDebug } from '../../../battle/define/battleDebug';
import { Cheat, NO_SKILL } from '../../../data/cheats';
import { FeatureId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModule } from '../../registry/gameModule';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { CurrentBattle } from '../../services/battle/battleReplayService';
import { AutoBattleBinder, AutoBattleMain, type BattleIdComp } from '../../ui/AutoBattle';
import { StringUtils } from '../../utils/stringUtils';
import { setOneSecondTimer } from '../../utils/timers';

const COUNTDOWN_SECONDS = 3;
/** Time for which the result screen stays open. */
const RESULT_MS = 2000;
const battleEventService = () => serviceOf('BattleEventService');

/** Starts a battle with the options of the developer panel. It costs no stamina, and grants the usual rewards. */
export function startTestBattle(level: number, cheat: number = Cheat.BATTLE): void {
  const param = [String(level), ...(battleDebug.noSkill ? [NO_SKILL] : [])];
  battleEventService().requestBattle((done) => ProtoSendHelper.instance.CheatOp(cheat, param, done));
}

/** The dialog between two battles. It counts down, then starts the next one. */
export class AutoBattleCntlr extends PopupCntlr<AutoBattleMain> {
  private _remainingSeconds = COUNTDOWN_SECONDS;

  constructor() {
    super(AutoBattleMain, { binder: AutoBattleBinder });
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override hasMask(): boolean {
    return false;
  }
  /** Omits the decorator that closes popups at taps outside, because `comp_mask` does so. */
  protected override onAddDecorators(): void {}

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.comp_mask.onClick(this.closeMe, this);
    const { btn: autoSwitch } = ui.cb_autoBattle;
    autoSwitch.selected = battleDebug.isAI;
    autoSwitch.onClick(() => {
      battleDebug.isAI = battleDebug.isAutoCard = autoSwitch.selected;
      this.setCountdown(COUNTDOWN_SECONDS);
    });
    const { btn: randomSwitch } = ui.cb_randHero;
    randomSwitch.selected = battleDebug.isRandHero;
    randomSwitch.onClick(() => {
      battleDebug.isRandHero = randomSwitch.selected;
    });
    createVirtualList<number, BattleIdComp>(ui.list_battleId, (id, cell) => {
      cell.txt_id.text = String(id);
    })
      .refresh(battleDebug.verifyFail)
      .onClick((id) => StringUtils.copy(String(id)));
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onShow(): void {
    this.setCountdown(COUNTDOWN_SECONDS);
  }
  /** Stops the loop if the player closes the dialog. A starting battle closes it, too. */
  protected override onHide(): void {
    if (!battleEventService().hasBattleForeground()) battleDebug.isAI = false;
  }
  private setCountdown(seconds: number): void {
    this._remainingSeconds = seconds;
    this.ui.txt_time.setVar('time', String(seconds)).flushVars();
  }

  /** Counts down and requests the next battle, again if the server refuses. */
  onSecond(): void {
    if (!battleDebug.isAI || battleEventService().stage !== 'none') return;
    if (this._remainingSeconds > 0) {
      this.setCountdown(this._remainingSeconds - 1);
      return;
    }
    this.setCountdown(COUNTDOWN_SECONDS);
    if (battleDebug.isRandHero)
      ProtoSendHelper.instance.CheatOp(Cheat.RANDOM_TEAM, [], () => this.startRandomBattle());
    else this.startRandomBattle();
  }
  /** Starts a random reachable level, unless the player has closed the dialog while the team was requested. */
  private startRandomBattle(): void {
    if (!battleDebug.isAI) return;
    const nextLevel = serviceOf('LevelService').getCurrLevel() + 1;
    const reachableLevels = LevelData.getCopyList().filter(({ id }) => id <= nextLevel);
    const { id } = reachableLevels[Math.floor(Math.random() * reachableLevels.length)];
    startTestBattle(id);
  }
}

/** Verifies each battle, and continues the loop after its end. */
export class AutoBattleModule extends GameModule<AutoBattleCntlr> {
  constructor() {
    super(AutoBattleCntlr);
  }
  protected override onGlobalListeners(method: ListenerMethod): void {
    battleEventService()[method]('BE_END_BATTLE_EVENT', this.onBattleEnd, this);
    battleEventService()[method]('BE_AFTER_END_BATTLE_EVENT', this.onBattleLeft, this);
    GameModuleMgr.me[method](ModuleEvent.OPEN, this.onModuleOpen, this);
  }
  private onBattleEnd({ data }: AppEvent<CurrentBattle>): void {
    const { isAI, recordFrame } = battleDebug;
    if ((isAI || recordFrame) && data.battleEndParam) battleEventService().localVerify(data);
  }
  private onBattleLeft(): void {
    if (battleDebug.isAI) this.openModule(FeatureId.AutoBattle);
  }
  /** Closes the result screen automatically. */
  private onModuleOpen({ data }: AppEvent<FeatureId>): void {
    if (battleDebug.isAI && data === FeatureId.BattleResult)
      setTimeout(() => this.closeModule(FeatureId.BattleResult), RESULT_MS);
  }
}
