// Panels that show themselves when the player is back in the lobby: one after another, the most important first.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { ModuleEvent } from '../../moduleframe/baseModuleMgr';
import { ModuleOpenData } from '../data/featureData';
import { ModuleId } from '../data/features';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';

interface PopupTask {
  moduleId: FeatureId;
  weight: number;
  /** Instead of opening the module. */
  action?: () => void;
}
const ABOVE_ALL = 999;

function findCandidates(): PopupTask[] {
  const tasks = new Map<FeatureId, PopupTask>();
  for (const { id, push } of ModuleOpenData.getAllModuleList())
    if (String(push ?? '') !== '') tasks.set(id, { moduleId: id, weight: Number(push) });
  const gift = ModuleOpenData.getInfoById(ModuleId.PushGift);
  tasks.set(ModuleId.PushGift, {
    moduleId: ModuleId.PushGift,
    weight: gift ? Number(gift.push) : ABOVE_ALL,
    action: () => serviceOf('PushGiftService').popupModule(),
  });
  return [...tasks.values()].sort((a, b) => a.moduleId - b.moduleId);
}

export class PopupModuleMgr {
  private static _me: PopupModuleMgr | null = null;
  static get me(): PopupModuleMgr {
    return (PopupModuleMgr._me ??= new PopupModuleMgr());
  }
  private readonly _candidates = findCandidates();
  private readonly _queue: PopupTask[] = [];
  private _started = false;

  constructor() {
    GameModuleMgr.me.on(ModuleEvent.CLOSE, this.onModuleClosed, this);
    serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', this.startPopup, this);
  }
  get hasTask(): boolean {
    return this._queue.length > 0;
  }
  get headTask(): PopupTask | undefined {
    return this._queue[0];
  }

  startPopup(): void {
    this.buildQueue();
    if (this._started) return;
    this._started = true;
    this._queue.sort((a, b) => b.weight - a.weight);
    this.runHead();
  }
  /** A service may offer its panel only once for each time it is asked, so locked ones are not asked. */
  private buildQueue(): void {
    const modules = serviceOf('ModuleOpenService');
    for (const task of this._candidates) {
      const { moduleId } = task;
      if (this._queue.includes(task)) continue;
      if (!modules.tryModuleOpen(moduleId) && !modules.checkOnWaitOpen(moduleId)) continue;
      if (ServiceMgr.me.getService(moduleId)?.needPopup) this._queue.push(task);
    }
  }
  private runHead(): void {
    // The lobby starts the queue again when it is seen.
    if (serviceOf('BattleEventService').hasBattle) {
      this._started = false;
      return;
    }
    for (let head = this.headTask; head; head = this.headTask) {
      if (head.action) head.action();
      else GameModuleMgr.me.openModule(head.moduleId);
      if (GameModuleMgr.me.isOpen(head.moduleId)) return;
      // It had nothing to show: nobody would close it.
      this._queue.shift();
    }
    this._started = false;
  }
  private onModuleClosed({ data }: AppEvent): void {
    if (!this._started || data !== this.headTask?.moduleId) return;
    this._queue.shift();
    EnterFrameDispatcher.instance.callNextFrame(() => this.runHead());
  }
}
