import type { AppEvent } from '../../../framework/base/events';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf } from '../../framework/serviceMgr';
import { LobbyCntlr } from './lobbyCntlr';

const BATTLES = 10200;
/** Where a battle of each mode is started, and where the player comes back to, also from its replay. */
const HOME_OF_MODE: Record<number, number> = { 1: 10000, 2: 10000, 10: 500, 11: 500 };

/** What may change the entries. */
const WATCHED: [service: number, event: string][] = [
  [4, 'MOE_NEW_MODULE_OPEN'],
  [10348, 'UPDATA_INFO'],
  [10344, 'REWARD_STATE_REFRESH'],
  [10336, 'ACT_INFO_CHANGE'],
  [10354, 'GIFT_INFO_CHANGE'],
  [9, 'BE_USER_PAY_SUCCESS'],
  [900, 'PERMITS_UPDATA_INFO'],
];

/** The home of everything outside of battles. It opens once and stays. */
export class LobbyModule extends GameModule<LobbyCntlr> {
  constructor() {
    super(LobbyCntlr);
  }
  protected override onOpen(): void {
    this.refreshBattleState();
  }
  protected override onGlobalListeners(method: ListenerMethod): void {
    this.setServiceListener(BATTLES, method, 'BE_START_BATTLE_EVENT', this.onBattleStart, this);
    this.setServiceListener(BATTLES, method, 'BE_OVER_BATTLE_EVENT', this.onBattleOver, this);
    this.setServiceListener(BATTLES, method, 'BE_AFTER_END_BATTLE_EVENT', this.onBattleEnd, this);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    for (const [service, event] of WATCHED)
      this.setServiceListener(service, method, event, this.cntlr!.refreshModule, this.cntlr);
    this.setServiceListener(this.moduleID, method, 'DISPLAY_VISIBLE', this.setLobbyVisible, this);
  }

  refreshBattleState(): void {
    const inBattle = serviceOf('BattleEventService')?.hasBattleForeground() ?? false;
    if (GameModuleMgr.me.isOpen(this.moduleID)) this.cntlr?.setVisible(!inBattle);
    else if (!inBattle) this.openModule(this.moduleID);
  }
  private onBattleStart({ data }: AppEvent<{ type: number }>): void {
    const home = HOME_OF_MODE[data!.type];
    if (home) this.closeModule(home);
    this.cntlr?.setVisible(false);
  }
  private onBattleOver({ data }: AppEvent<number>): void {
    const home = HOME_OF_MODE[data!];
    if (home) this.openModule(home);
  }
  private onBattleEnd(): void {
    this.cntlr?.setVisible(true);
  }
  private setLobbyVisible({ data }: AppEvent<{ state: boolean }>): void {
    this.cntlr?.setVisible(data!.state);
  }
}
