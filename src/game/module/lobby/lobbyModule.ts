import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { ModeType } from '../../../data/modeType';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../registry/gameModule';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf, toggleListeners } from '../../registry/serviceMgr';
import type { ServiceEventList } from '../../registry/serviceNames';
import { LobbyCntlr } from './lobbyCntlr';

/** Lobby page of each battle mode, to which the player returns after a battle or replay. */
const PAGE_BY_MODE: Record<number, FeatureId | undefined> = {
  [ModeType.chapter]: FeatureId.Challenge,
  [ModeType.chapterReplay]: FeatureId.Challenge,
  [ModeType.tower]: FeatureId.Adventure,
  [ModeType.towerReplay]: FeatureId.Adventure,
};

/** Events that may change which features have a button in the lobby. */
const REFRESH_EVENTS: readonly ServiceEventList[] = [
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN'],
  ['LevelGiftService', 'UPDATA_INFO'],
  ['FirstPayService', 'REWARD_STATE_REFRESH'],
  ['WeeklyTargetService', 'ACT_INFO_CHANGE'],
  ['PushGiftService', 'GIFT_INFO_CHANGE'],
  ['BillService', 'BE_USER_PAY_SUCCESS'],
  ['PermitsService', 'PERMITS_UPDATA_INFO'],
  ['AllActivityOpenService', 'AOE_ACT_STATUS_CHANGE'],
];

/** The lobby is the screen between battles. It is created once, and only hidden afterwards. */
export class LobbyModule extends GameModule<LobbyCntlr> {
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
    toggleListeners(REFRESH_EVENTS, method, this.cntlr!.refreshModule, this.cntlr);
    serviceOf('LobbyService')[method]('DISPLAY_VISIBLE', this.setLobbyVisible, this);
  }

  /** Shows the lobby unless a battle covers it. */
  refreshBattleState(): void {
    this.cntlr!.setVisible(!serviceOf('BattleEventService').hasBattleForeground());
  }
  private onBattleStart({ data }: AppEvent<{ type: number }>): void {
    const page = PAGE_BY_MODE[data.type];
    if (page) this.closeModule(page);
    this.refreshBattleState();
  }
  private onBattleOver({ data }: AppEvent<number>): void {
    const page = PAGE_BY_MODE[data];
    if (page) GameModuleMgr.me.openUntyped(page);
  }
  private onBattleEnd(): void {
    // The page was closed when the battle started.
    GameModuleMgr.me.openUntyped(this.cntlr!.currModule);
    this.refreshBattleState();
  }
  private setLobbyVisible({ data }: AppEvent<{ state: boolean }>): void {
    if (data.state) this.refreshBattleState();
    else this.cntlr!.setVisible(false);
  }
}
