import { ServiceBase } from '../../framework/services/serviceBase';

/** The service of a feature that keeps nothing on the client. */
export class EmptyService extends ServiceBase {
  constructor(private readonly _id: number) {
    super();
  }
  override getModuleId(): number {
    return this._id;
  }
}
