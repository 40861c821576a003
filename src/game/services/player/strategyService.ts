import { DateUtil } from '../../../base/dateUtil';
import { StrategyData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { serviceOf } from '../../registry/serviceMgr';

/** Shows advice after a defeat, with a minimum interval. */
export class StrategyService extends ServiceBaseWithReconnect {
  private _isPending = false;
  private _lastTime = 0;

  override getModuleId(): FeatureId {
    return FeatureId.Strategy;
  }
  protected override initOKEnd(): void {
    serviceOf('BattleEventService').on(
      'BE_AFTER_END_BATTLE_EVENT',
      (event) => {
        // Pending advice stays pending, even if the player wins the next battle.
        if (!event.data.isDefeat) return;
        this._isPending = true;
        console.log('StrategyService ===> 战斗失败');
      },
      this,
    );
  }
  /** True after a defeat, if the minimum interval since the last advice has passed. */
  get needPopup(): boolean {
    const minIntervalMs = StrategyData.strategyBasicCfg.time * 1000;
    return this._isPending && DateUtil.getServerTimeInMs() - this._lastTime > minIntervalMs;
  }
  onPopupOpened(): void {
    this._isPending = false;
    this._lastTime = DateUtil.getServerTimeInMs();
  }
}
