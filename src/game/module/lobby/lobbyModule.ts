import type { AppEvent } from '../../../base/events';
import type { FeatureId } from '../../../base/ids';
import { ModuleId } from '../../../data/features';
import { ModeType } from '../../../data/modeType';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf, toggleListeners } from '../../framework/serviceMgr';
import type { ServiceEventList } from '../../framework/serviceNames';
import { LobbyCntlr } from './lobbyCntlr';

/** The page from which a battle of each mode is started. The player comes back to it, also after a replay. */
const HOME_OF_MODE: Record<number, FeatureId | undefined> = {
  [ModeType.chapter]: ModuleId.Challenge,
  [ModeType.chapterReplay]: ModuleId.Challenge,
  [ModeType.tower]: ModuleId.Adventure,
  [ModeType.towerReplay]: ModuleId.Adventure,
};

/** Events that may change which features have a button in the lobby. */
const WATCHED: readonly ServiceEventList[] = [
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN'],
  ['LevelGiftService', 'UPDATA_INFO'],
  ['FirstPayService', 'REWARD_STATE_REFRESH'],
  ['WeeklyTargetService', 'ACT_INFO_CHANGE'],
  ['PushGiftService', 'GIFT_INFO_CHANGE'],
  ['BillService', 'BE_USER_PAY_SUCCESS'],
  ['PermitsService', 'PERMITS_UPDATA_INFO'],
  ['AllActivityOpenService', 'AOE_ACT_STATUS_CHANGE'],
];

/** The lobby, where the player is between battles. It opens once and stays. */
export class LobbyModule extends GameModule<LobbyCntlr> {
  private _covered = false;

  constructor() {
    super(LobbyCntlr);
  }
  protected override onOpen(): void {
    this.refreshBattleState();
  }
  protected override onGlobalListeners(method: ListenerMethod): void {
    serviceOf('BattleEventService')[method]('BE_START_BATTLE_EVENT', this.onBattleStart, this);
    serviceOf('BattleEventService')[method]('BE_OVER_BATTLE_EVENT', this.onBattleOver, this);
    serviceOf('BattleEventService')[method]('BE_AFTER_END_BATTLE_EVENT', this.onBattleEnd, this);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    toggleListeners(WATCHED, method, this.cntlr!.refreshModule, this.cntlr);
    serviceOf('LobbyService')[method]('DISPLAY_VISIBLE', this.setLobbyVisible, this);
  }

  /** Shows the lobby unless a battle or a full screen covers it. A battle that still loads covers nothing. */
  refreshBattleState(): void {
    this.cntlr!.setVisible(!serviceOf('BattleEventService').hasEntered && !this._covered);
  }
  private onBattleStart({ data }: AppEvent<{ type: number }>): void {
    const home = HOME_OF_MODE[data.type];
    if (home) this.closeModule(home);
    this.refreshBattleState();
  }
  private onBattleOver({ data }: AppEvent<number>): void {
    const home = HOME_OF_MODE[data];
    if (home) GameModuleMgr.me.openUntyped(home);
  }
  private onBattleEnd(): void {
    // The page was closed for the battle, even if that could not begin.
    GameModuleMgr.me.openUntyped(this.cntlr!.currModule);
    this.refreshBattleState();
  }
  private setLobbyVisible({ data }: AppEvent<{ state: boolean }>): void {
    this._covered = !data.state;
    this.refreshBattleState();
  }
}
