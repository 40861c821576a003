import type { FeatureId } from '../../base/ids';
import { ServiceBase } from '../../framework/services/serviceBase';

/** Creates the service class of a feature without client state. */
export const createEmptyService = (id: FeatureId) =>
  class extends ServiceBase {
    override getModuleId(): FeatureId {
      return id;
    }
  };
