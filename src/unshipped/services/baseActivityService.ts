// For activities that load server data while they are open.

import type { ByteReader } from '../../base/bytes';
import { ServiceBase } from '../../framework/services/serviceBase';
import type { InitStep } from '../../projectCore/services/serviceBaseWithReconnect';

export abstract class BaseActivityService extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & { act_dataInited: null };
  private _isInited = false;
  /** Number of the last load attempt. Late responses of earlier attempts are ignored. */
  private _attempt = 0;

  /** Finishes the startup even while the activity is closed, because other services wait for it. */
  override childInit(): void {
    this.addListeners();
    this.tryRefreshActData();
    this.notifyInited();
  }
  /** Adds listeners that stay until the game ends. */
  protected addListeners(): void {}
  /** Calls `register` for each loading step. */
  protected getActDataFromServer(_register: (step: InitStep) => void): void {}
  /** Called when all loading steps have finished. */
  protected onGetDataSuccess(): void {}

  get isActInited(): boolean {
    return this._isInited;
  }
  /** Subclasses return whether the activity is open, by the clock of the client or of the server. */
  isActivityOpen(): boolean {
    return false;
  }
  isActivityClosed(): boolean {
    return false;
  }
  isActivityOpenServer(): boolean {
    return false;
  }
  isActivityCloseServer(): boolean {
    return false;
  }

  tryRefreshActData(): void {
    if (!this._isInited && this.isActivityOpen()) this.getActData();
  }
  getActData(): void {
    const attempt = ++this._attempt;
    const steps: InitStep[] = [];
    this.getActDataFromServer((step) => steps.push(step));
    const promises = steps.map((step) => new Promise<void>((resolve) => step.call(this, resolve)));
    void Promise.all(promises).then(() => {
      if (attempt !== this._attempt) return;
      this.onGetDataSuccess();
      this._isInited = true;
      this.fire('act_dataInited');
    });
  }
  override handleReconnect(): void {
    this._isInited = false;
    this.tryRefreshActData();
  }
}

/** Purchase counts of all packs of one type. */
export class GiftActivityTimesInfo {
  giftType = 0;
  arriveTime = 0;
  readonly times = new Map<number, number>();

  readFromBytes(reader: ByteReader): this {
    this.giftType = reader.readInt();
    this.arriveTime = reader.readDouble();
    this.times.clear();
    for (let remaining = reader.readInt(); remaining > 0; remaining--)
      this.times.set(reader.readInt(), reader.readInt());
    return this;
  }
}
