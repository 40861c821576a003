import type { FeatureId } from '../../base/ids';
import { ServiceBase } from '../../framework/services/serviceBase';

/** Creates the service class of a feature that has no data or functions on the client. */
export const createStatelessService = (id: FeatureId) =>
  class extends ServiceBase {
    override getModuleId(): FeatureId {
      return id;
    }
  };
