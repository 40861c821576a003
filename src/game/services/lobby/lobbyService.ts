// Shows power changes and notices above all screens.

import { FeatureId } from '../../../data/features';
import type { XYLike } from '../../../engine/display/node';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserDataService } from '../player/userDataService';
import { NoticeTicker } from './noticeTicker';
import { PowerNumChange } from './powerNumChange';

/** An effect above all screens, which runs from `init` to `dispose`. Some class names call it a navigator. */
export interface OverlayEffect {
  init(): void;
  dispose(): void;
}
/** Rewarded items of one type that fly across the screen. */
export interface ItemDrop {
  materialType: number;
  materialId: number;
  count: number;
  startPoint: XYLike;
  endPoint: XYLike;
}
/** Debounce delay for power changes. */
const DEBOUNCE_MS = 100;

/** Shows changes of the player's power. */
export class LobbyPowerNumChangeNavigator implements OverlayEffect {
  private _shownPower = 0;
  private readonly _panel = new PowerNumChange();
  private _debounceTimer: ReturnType<typeof setTimeout> | null = null;

  private get userDataService(): UserDataService {
    return serviceOf('UserDataService');
  }
  private get currentPower(): number {
    return this.userDataService.userInfoData?.battleNumber ?? 0;
  }
  init(): void {
    this._shownPower = this.currentPower;
    this.userDataService.on('GUDE_userInfoUpdate', this.onUpdate, this);
  }
  private onUpdate(): void {
    if (this._debounceTimer !== null) clearTimeout(this._debounceTimer);
    this._debounceTimer = setTimeout(() => {
      const { _shownPower: previousPower, currentPower } = this;
      this._shownPower = currentPower;
      if (previousPower !== currentPower) this._panel.show(previousPower, currentPower);
    }, DEBOUNCE_MS);
  }
  dispose(): void {
    this.userDataService.off('GUDE_userInfoUpdate', this.onUpdate, this);
    if (this._debounceTimer !== null) clearTimeout(this._debounceTimer);
    this._panel.destroy();
  }
}

/** Runs the effects, and reports events of the lobby. */
export class LobbyService extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & {
    /** Fired with true when a full-screen panel with tabs closes. The lobby then opens its pending dialogs. */
    DISPLAY_VISIBLE: { state: boolean };
    /** Fired when notices start or stop scrolling over the lobby. */
    NOTICE_VISIBILITY_CHANGED: null;
    // No listeners so far: for items that drop onto the lobby.
    LE_DROP_ITEM: ItemDrop[];
  };
  private readonly _notices = new NoticeTicker(() => this.fire('NOTICE_VISIBILITY_CHANGED'));
  private readonly _effects: OverlayEffect[] = [new LobbyPowerNumChangeNavigator(), this._notices];

  get isNoticeVisible(): boolean {
    return this._notices.isShown;
  }

  override getModuleId(): FeatureId {
    return FeatureId.Lobby;
  }
  override notifyInited(): void {
    super.notifyInited();
    for (const effect of this._effects) effect.init();
  }
}
