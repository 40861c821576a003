import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModuleMgr } from '../framework/gameModuleMgr';

export interface PopupTask {
  /** The module that opens. A panel that is no module has none, and calls `gone` by itself. */
  moduleId?: FeatureId;
  open: (gone: () => void) => void;
}

/** Windows that come by themselves, each after the one before was closed. */
export class PopupQueue<Task extends PopupTask = PopupTask> {
  readonly tasks: Task[] = [];
  private _running = false;
  /** The window at the head has been opened, but its pictures are still on their way. */
  private _loads = false;

  /** `_mayOpen` tells whether a window may open now. `_done` is called when none is left. */
  constructor(
    private readonly _mayOpen: () => boolean,
    private readonly _done = (): void => {},
  ) {
    GameModuleMgr.me.on(ModuleEvent.OPEN, this.onModuleOpened, this);
    GameModuleMgr.me.on(ModuleEvent.CLOSE, this.onModuleClosed, this);
  }
  get isRunning(): boolean {
    return this._running;
  }
  /** Opens one window after the other. Where none may open, the lane stops until it is started again. */
  start(): void {
    if (this._running) return;
    this._running = true;
    this.openHead();
  }
  private openHead(): void {
    for (let [head] = this.tasks; head && this._mayOpen(); [head] = this.tasks) {
      const { moduleId } = head;
      // A window that a battle has closed before anybody saw it stays in the lane and comes again.
      head.open(() => this.openNext(this._mayOpen()));
      if (moduleId === undefined) return;
      this._loads = Boolean(GameModuleMgr.me.getModule(moduleId)?.isLoading);
      if (GameModuleMgr.me.isOpen(moduleId)) return;
      // The window had nothing to show and hasn't opened, so nobody would close it.
      this.tasks.shift();
    }
    this._running = false;
    if (this.tasks.length === 0) this._done();
  }
  private onModuleOpened({ data }: AppEvent<FeatureId>): void {
    if (!this._running || data !== this.tasks[0]?.moduleId) return;
    // The player has gone elsewhere while the dialog was loading, so it waits.
    if (this._loads && !this._mayOpen()) GameModuleMgr.me.closeModule(data);
    else this._loads = false;
  }
  private onModuleClosed({ data }: AppEvent<FeatureId>): void {
    if (!this._running || data !== this.tasks[0]?.moduleId) return;
    this.openNext(!this._loads);
  }
  private openNext(wasSeen: boolean): void {
    if (wasSeen) this.tasks.shift();
    EnterFrameDispatcher.instance.callNextFrame(() => this.openHead());
  }
}
