// Unused so far: for activities that fetch something from the server while they are open.

import type { ByteReader } from '../../../base/bytes';
import { ServiceBase } from '../../../framework/services/serviceBase';
import type { InitStep } from '../../../projectCore/services/serviceBaseWithReconnect';

export abstract class BaseActivityService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & { act_dataInited: null };
  private _isInited = false;
  /** Counts the attempts to fetch everything: late answers of one that was cut short don't count for the next. */
  private _pass = 0;

  /** The service counts as started even while its activity is closed, since others wait for it. */
  override childInit(): void {
    this.addListeners();
    this.tryRefreshActData();
    this.notifyInited();
  }
  protected addListeners(): void {}
  /** Calls `register` once for each thing to fetch. */
  protected getActDataFromServer(_register: (step: InitStep) => void): void {}
  protected onGetDataSuccess(): void {}

  get isActInited(): boolean {
    return this._isInited;
  }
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
    const pass = ++this._pass;
    const steps: InitStep[] = [];
    this.getActDataFromServer((step) => steps.push(step));
    const fetched = steps.map((step) => new Promise<void>((done) => step.call(this, done)));
    void Promise.all(fetched).then(() => {
      if (pass !== this._pass) return;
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

/** How often packs of a kind were bought. */
export class GiftActivityTimesInfo {
  giftType = 0;
  arriveTime = 0;
  readonly times = new Map<number, number>();

  readFromBytes(reader: ByteReader): this {
    this.giftType = reader.readInt();
    this.arriveTime = reader.readDouble();
    this.times.clear();
    for (let left = reader.readInt(); left > 0; left--) this.times.set(reader.readInt(), reader.readInt());
    return this;
  }
}
