import type { FeatureId } from '../../../base/ids';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import { ModuleId } from '../../data/features';
import { serviceOf } from '../../framework/serviceMgr';

/** Asks for a battle of the campaign; the server says who fights. */
export class ChallengeService extends ServiceBaseWithReconnect {
  private _asking = false;

  override getModuleId(): FeatureId {
    return ModuleId.Challenge;
  }
  override handleReconnect(first?: unknown, second?: unknown): void {
    this._asking = false;
    super.handleReconnect(first, second);
  }
  startBattle(levelId: number): void {
    if (this._asking) return;
    this._asking = true;
    ProtoSendHelper.instance.MainLevelFightStart(
      AppEnvironment.getGameVersion(),
      levelId,
      ({ result, fightStartParam }) => {
        this._asking = false;
        if (result !== 0) {
          console.warn(`挑战失败：${result} `);
          return;
        }
        serviceOf('BattleEventService').enterBattle(fightStartParam.getJsonStr() ?? '{}');
      },
    );
  }
}
