import { FeatureId } from '../../../data/features';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import { serviceOf } from '../../registry/serviceMgr';

/** Requests battles of the campaign. The server decides which roles take part. */
export class ChallengeService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return FeatureId.Challenge;
  }
  startBattle(levelId: number): void {
    serviceOf('BattleEventService').requestBattle((done) =>
      ProtoSendHelper.instance.MainLevelFightStart(AppEnvironment.getGameVersion(), levelId, done),
    );
  }
}
