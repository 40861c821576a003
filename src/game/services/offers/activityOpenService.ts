import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { type ActivityCheckTimeResult, OfferDateCheckUtil } from '../../../data/activityTime';
import { FeatureId } from '../../../data/features';
import { ActivityData } from '../../../data/shopData';
import { ServiceBase } from '../../../framework/services/serviceBase';

const CHECK_INTERVAL_MS = 30_000;

/**
 * Tracks which activities are open. An activity has three time windows: for its button in the lobby (`entry`), for its
 * screen (`view`), and for requests to the server (`real`).
 */
export class AllActivityOpenService extends ServiceBase implements IFrameListener {
  declare readonly eventTypes: ServiceBase['eventTypes'] & {
    AOE_ACT_STATUS_CHANGE: {
      /** ID of the activity. */
      actType: number;
      entryChanged: boolean;
      viewOpenChanged: boolean;
      realOpenChanged: boolean;
    };
    // No listeners so far: for a dialog that announces activities.
    AOE_NEW_ACT_CAN_SHOW: { actType: number };
  };
  private readonly _states = new Map<number, ActivityCheckTimeResult>();
  private readonly _announcedIds = new Set<number>();

  override getModuleId(): FeatureId {
    return FeatureId.AllActivityOpen;
  }
  override childInit(): void {
    for (const id of ActivityData.timedActivities) this.updateState(id);
    super.childInit();
  }
  override afterInit(): void {
    this.onEnterFrame();
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_INTERVAL_MS);
  }
  onEnterFrame(): void {
    for (const id of this._states.keys()) {
      this.reportChanges(id);
      this.announceOnce(id);
    }
  }

  private updateState(id: number): ActivityCheckTimeResult {
    const state = OfferDateCheckUtil.checkUserActivityTime(id, this._states.get(id));
    state.flushCurStatus();
    this._states.set(id, state);
    return state;
  }
  /** Updates the state of an activity, and fires an event if one of its time windows has begun or ended. */
  private reportChanges(id: number): void {
    // Copied, because `updateState` changes the same object.
    const before = { ...this._states.get(id)! };
    const after = this.updateState(id);
    const change = {
      actType: id,
      entryChanged: before.curCanDisplayEntry !== after.curCanDisplayEntry,
      viewOpenChanged: before.curCanOpenActivityView !== after.curCanOpenActivityView,
      realOpenChanged: before.curIsActivityRealOpen !== after.curIsActivityRealOpen,
    };
    if (change.entryChanged || change.viewOpenChanged || change.realOpenChanged)
      this.fire('AOE_ACT_STATUS_CHANGE', change);
  }
  private announceOnce(id: number): void {
    if (!this.canShowMainBtn(id) || this._announcedIds.has(id)) return;
    this._announcedIds.add(id);
    // Deferred, so that the lobby has updated its buttons before.
    setTimeout(() => this.fire('AOE_NEW_ACT_CAN_SHOW', { actType: id }));
  }
  /** Returns whether the lobby has a button for an activity. */
  canShowMainBtn(id: number): boolean {
    return this._states.get(id)?.curCanDisplayEntry ?? false;
  }

  // All below is unused so far, meant for activities that open and close at fixed times.
  getActProcessTimeInfo(id: number): ActivityCheckTimeResult | null {
    return this._states.get(id) ?? null;
  }
  /** Returns whether the screen of an activity can be opened, which may be possible after its end. */
  isOpeningShowNow(id: number): boolean {
    return this._states.get(id)?.curCanOpenActivityView ?? false;
  }
  /** Returns whether an activity is running. */
  isOpeningNow(id: number): boolean {
    return this._states.get(id)?.curIsActivityRealOpen ?? false;
  }
}
