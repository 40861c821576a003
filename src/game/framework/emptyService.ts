import type { FeatureId } from '../../base/ids';
import { ServiceBase } from '../../framework/services/serviceBase';

/** The service of a feature that keeps nothing on the client. */
export const emptyService = (id: FeatureId) =>
  class extends ServiceBase {
    override getModuleId(): FeatureId {
      return id;
    }
  };
