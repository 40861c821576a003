import { FeatureId } from '../../data/features';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';

export class WeeklyTargetScoreService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return FeatureId.WeeklyTargetScore;
  }
}
