// All below is unused so far, meant for data of the screen that shows the weekly score.

import { FeatureId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';

export class WeeklyTargetScoreService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return FeatureId.WeeklyTargetScore;
  }
}
