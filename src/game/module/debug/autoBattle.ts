// Fights one battle after the other, repeats each unseen and compares the two: a test that can run all night.

import type { AppEvent } from '../../../base/events';
import type { FeatureId } from '../../../base/ids';
import { battleDebug } from '../../../battle/define/battleDebug';
import { Cheat, NO_SKILL } from '../../../data/cheats';
import { ModuleId } from '../../../data/features';
import { LevelData } from '../../../data/levelData';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { GameModule } from '../../framework/gameModule';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf } from '../../framework/serviceMgr';
import type { CurrentBattle } from '../../services/battle/battleReplays';
import { AutoBattleBinder, AutoBattleMain, type BattleIdComp } from '../../ui/AutoBattle';
import { CL_ListComp } from '../../utils/clListComp';
import { StringUtils } from '../../utils/stringUtils';
import { listenEverySecond } from '../../utils/timers';

const SECONDS = 3;
/** The result stays on the screen for this time. */
const RESULT_MS = 2000;
const battleEventService = () => serviceOf('BattleEventService');

/** Begins a battle as the switches of the developers' panel say. It needs no stamina, and pays like any other. */
export function testBattle(level: number, cheat: number = Cheat.BATTLE): void {
  const param = [String(level), ...(battleDebug.noSkill ? [NO_SKILL] : [])];
  battleEventService().requestBattle((done) => ProtoSendHelper.instance.CheatOp(cheat, param, done));
}

export class AutoBattleCntlr extends PopupCntlr<AutoBattleMain> {
  private _left = SECONDS;

  constructor() {
    super(AutoBattleMain, { binder: AutoBattleBinder });
  }
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onAddDecorators(): void {}

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.comp_mask.onClick(this.closeMe, this);
    const { btn: isAuto } = ui.cb_autoBattle;
    isAuto.selected = battleDebug.isAI;
    isAuto.onClick(() => {
      battleDebug.isAI = battleDebug.isAutoCard = isAuto.selected;
      this.count(SECONDS);
    });
    const { btn: isRandom } = ui.cb_randHero;
    isRandom.selected = battleDebug.isRandHero;
    isRandom.onClick(() => {
      battleDebug.isRandHero = isRandom.selected;
    });
    new CL_ListComp<number, BattleIdComp>(ui.list_battleId, battleDebug.verifyFail, this, (id, cell) => {
      cell.txt_id.text = String(id);
    }).onClick((id) => StringUtils.copy(String(id)));
  }
  protected override setListeners(flag: boolean): void {
    listenEverySecond(this, flag);
  }
  protected override onShow(): void {
    this.count(SECONDS);
  }
  /** Battles close the window and open it again; whatever else takes it away ends them. */
  protected override onHide(): void {
    if (!battleEventService().hasEntered) battleDebug.isAI = false;
  }
  private count(left: number): void {
    this._left = left;
    this.ui.txt_time.setVar('time', String(left)).flushVars();
  }

  /** Counts down and asks for the next battle, again if the server refuses. The battle closes this window. */
  onEnterFrame(): void {
    if (!battleDebug.isAI || battleEventService().hasBattle) return;
    if (this._left > 0) this.count(this._left - 1);
    else {
      this.count(SECONDS);
      if (battleDebug.isRandHero) ProtoSendHelper.instance.CheatOp(Cheat.RANDOM_TEAM, [], () => this.start());
      else this.start();
    }
  }
  /** Begins a battle in any level that the player can reach, unless the window has gone while a team was asked for. */
  private start(): void {
    if (!battleDebug.isAI) return;
    const last = serviceOf('LevelService').getCurrLevel() + 1;
    const open = LevelData.getCopyList().filter(({ id }) => id <= last);
    const { id } = open[Math.floor(Math.random() * open.length)];
    testBattle(id);
  }
}

export class AutoBattleModule extends GameModule<AutoBattleCntlr> {
  constructor() {
    super(AutoBattleCntlr);
  }
  protected override onGlobalListeners(method: ListenerMethod): void {
    battleEventService()[method]('BE_END_BATTLE_EVENT', this.onEnd, this);
    battleEventService()[method]('BE_AFTER_END_BATTLE_EVENT', this.onLeft, this);
    GameModuleMgr.me[method](ModuleEvent.OPEN, this.onOpened, this);
  }
  private onEnd({ data }: AppEvent<CurrentBattle>): void {
    const { isAI, recordFrame } = battleDebug;
    if ((isAI || recordFrame) && data.battleEndParam) battleEventService().localVerify(data);
  }
  private onLeft(): void {
    if (battleDebug.isAI) this.openModule(ModuleId.AutoBattle);
  }
  /** Closes the result of a battle, since nobody is there to do so. */
  private onOpened({ data }: AppEvent<FeatureId>): void {
    if (battleDebug.isAI && data === ModuleId.BattleResult)
      setTimeout(() => this.closeModule(ModuleId.BattleResult), RESULT_MS);
  }
}
