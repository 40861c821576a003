import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { FeatureId } from '../../../base/ids';
import { ActivityData } from '../../../data/activityData';
import { type ActivityCheckTimeResult, LobbyDateCheckUtil } from '../../../data/activityTime';
import { ModuleId } from '../../../data/features';
import { ServiceBase } from '../../../framework/services/serviceBase';

const CHECK_MS = 30_000;

/** Watches which activities are open. */
export class AllActivityOpenService extends ServiceBase implements IFrameListener {
  declare readonly fires: ServiceBase['fires'] & {
    AOE_ACT_STATUS_CHANGE: {
      actType: number;
      entryChanged: boolean;
      viewOpenChanged: boolean;
      realOpenChanged: boolean;
    };
    // No listeners so far: for a window that announces activities.
    AOE_NEW_ACT_CAN_SHOW: { actType: number };
  };
  private readonly _windows = new Map<number, ActivityCheckTimeResult>();
  private readonly _announced = new Set<number>();

  override getModuleId(): FeatureId {
    return ModuleId.AllActivityOpen;
  }
  override childInit(): void {
    for (const id of ActivityData.timedActivities) this.check(id);
    super.childInit();
  }
  override afterInit(): void {
    this.onEnterFrame();
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS);
  }
  onEnterFrame(): void {
    for (const [id, window] of this._windows) {
      const { curCanDisplayEntry, curCanOpenActivityView, curIsActivityRealOpen } = window;
      this.check(id);
      const change = {
        actType: id,
        entryChanged: curCanDisplayEntry !== window.curCanDisplayEntry,
        viewOpenChanged: curCanOpenActivityView !== window.curCanOpenActivityView,
        realOpenChanged: curIsActivityRealOpen !== window.curIsActivityRealOpen,
      };
      if (change.entryChanged || change.viewOpenChanged || change.realOpenChanged)
        this.fire('AOE_ACT_STATUS_CHANGE', change);
      if (!window.curCanDisplayEntry || this._announced.has(id)) continue;
      this._announced.add(id);
      setTimeout(() => this.fire('AOE_NEW_ACT_CAN_SHOW', { actType: id }));
    }
  }

  private check(id: number): void {
    const window = LobbyDateCheckUtil.checkUserActivityTime(id, this._windows.get(id));
    window.flushCurStatus();
    this._windows.set(id, window);
  }

  // Unused so far: for activities that open and close by the clock.
  getActProcessTimeInfo(id: number): ActivityCheckTimeResult | null {
    return this._windows.get(id) ?? null;
  }
  isOpeningShowNow(id: number): boolean {
    return this._windows.get(id)?.curCanOpenActivityView ?? false;
  }
  isOpeningNow(id: number): boolean {
    return this._windows.get(id)?.curIsActivityRealOpen ?? false;
  }
  canShowMainBtn(id: number): boolean {
    return this._windows.get(id)?.curCanDisplayEntry ?? false;
  }
}
