// Unused so far: for the page that counts the points of the week, should it come to keep something
// of its own.

import type { FeatureId } from '../../../base/ids';
import { ModuleId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';

export class WeeklyTargetScoreService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return ModuleId.WeeklyTargetScore;
  }
}
