import type { FeatureId } from '../../../base/ids';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { ModuleId } from '../../data/features';

export class ProtocolService extends ServiceBase {
  override getModuleId(): FeatureId {
    return ModuleId.Protocol;
  }
  initProtocol(callback: () => void): void {
    callback();
  }
}
