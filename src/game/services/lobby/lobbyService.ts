// Service 100: what is shown over all screens, whichever is open.

import type { FeatureId } from '../../../base/ids';
import { ModuleId } from '../../../data/features';
import type { XYLike } from '../../../engine/display/node';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { serviceOf } from '../../framework/serviceMgr';
import type { UserDataService } from '../userDataService';
import { NoticeTicker } from './noticeTicker';
import { PowerNumChange } from './powerNumChange';

export interface LobbyNavigator {
  init(): void;
  dispose(): void;
}
/** Won items of one kind that fly over the screen. */
export interface ItemDrop {
  materialType: number;
  materialId: number;
  count: number;
  startPoint: XYLike;
  endPoint: XYLike;
}
/** Changes of the power that follow each other so closely are shown as one. */
const DEBOUNCE_MS = 100;

export class LobbyPowerNumChangeNavigator implements LobbyNavigator {
  private _power = 0;
  private readonly _panel = new PowerNumChange();
  private _waiting: ReturnType<typeof setTimeout> | null = null;

  private get user(): UserDataService {
    return serviceOf('UserDataService');
  }
  private get power(): number {
    return this.user.userInfoData?.battleNumber ?? 0;
  }
  init(): void {
    this._power = this.power;
    this.user.on('GUDE_userInfoUpdate', this.onUpdate, this);
  }
  private onUpdate(): void {
    if (this._waiting !== null) clearTimeout(this._waiting);
    this._waiting = setTimeout(() => {
      const before = this._power;
      this._power = this.power;
      if (before !== this._power) this._panel.show(before, this._power);
    }, DEBOUNCE_MS);
  }
  dispose(): void {
    this.user.off('GUDE_userInfoUpdate', this.onUpdate, this);
    if (this._waiting !== null) clearTimeout(this._waiting);
    this._panel.destroy();
  }
}

export class LobbyService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & {
    DISPLAY_VISIBLE: { state: boolean };
    /** News begin to run over the lobby, or have ended. */
    NOTICE_ROLL: null;
    // No listeners so far: for things that drop onto the lobby.
    LE_DROP_ITEM: ItemDrop[];
  };
  private readonly _notices = new NoticeTicker(() => this.fire('NOTICE_ROLL'));
  private readonly _navigators: LobbyNavigator[] = [new LobbyPowerNumChangeNavigator(), this._notices];

  get isNoticeRolling(): boolean {
    return this._notices.isShown;
  }

  override getModuleId(): FeatureId {
    return ModuleId.Lobby;
  }
  override notifyInited(): void {
    super.notifyInited();
    for (const navigator of this._navigators) navigator.init();
  }
}
