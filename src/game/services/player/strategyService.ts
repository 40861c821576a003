import { DateUtil } from '../../../base/dateUtil';
import type { FeatureId } from '../../../base/ids';
import { StrategyData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { serviceOf } from '../../framework/serviceMgr';

/** Gives the player advice after a lost battle, but not too often. */
export class StrategyService extends ServiceBaseWithReconnect {
  private _lost = false;
  private _lastTime = 0;

  override getModuleId(): FeatureId {
    return ModuleId.Strategy;
  }
  protected override initOKEnd(): void {
    serviceOf('BattleEventService').on(
      'BE_AFTER_END_BATTLE_EVENT',
      (event) => {
        // Advice that is due stays due, even if the player wins the next battle.
        if (!event.data?.isBeaten) return;
        this._lost = true;
        console.log('StrategyService ===> 战斗失败');
      },
      this,
    );
  }
  /** After a defeat, with a pause between two pieces of advice. */
  get needPopup(): boolean {
    const pauseMs = StrategyData.strategyBasicCfg.time * 1000;
    return this._lost && DateUtil.getServerTimeInMs() - this._lastTime > pauseMs;
  }
  onPopupOpened(): void {
    this._lost = false;
    this._lastTime = DateUtil.getServerTimeInMs();
  }
}
