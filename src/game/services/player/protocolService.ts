import { FeatureId } from '../../../data/features';
import { ServiceBase } from '../../../framework/services/serviceBase';

export class ProtocolService extends ServiceBase {
  override getModuleId(): FeatureId {
    return FeatureId.Protocol;
  }

  // All below is unused so far, meant for a startup that waits until the player has accepted the terms.
  initProtocol(callback: () => void): void {
    callback();
  }
}
