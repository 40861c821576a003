// For data of the screen that shows the weekly score. So far, `WeeklyTargetService` passes all of it to the screen.

import { FeatureId } from '../../data/features';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';

export class WeeklyTargetScoreService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return FeatureId.WeeklyTargetScore;
  }
}
