import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModuleMgr } from '../registry/gameModuleMgr';

export interface PopupTask {
  /** Module that the task opens. The task ends when this module closes. */
  moduleId?: FeatureId;
  /** Opens the dialog. Only tasks without a `moduleId` call `onClosed`. */
  open: (onClosed: () => void) => void;
}

/** Dialogs that open automatically, each after the previous one was closed. */
export class PopupQueue<Task extends PopupTask = PopupTask> {
  readonly tasks: Task[] = [];
  private _isRunning = false;
  /** True until the first dialog has loaded. The player hasn't seen it before. */
  private _isLoading = false;

  /** `_canOpen` returns whether a dialog can open now. `_onEmpty` is called when the queue is empty. */
  constructor(
    private readonly _canOpen: () => boolean,
    private readonly _onEmpty = (): void => {},
  ) {
    GameModuleMgr.me.on(ModuleEvent.OPEN, this.onModuleOpened, this);
    GameModuleMgr.me.on(ModuleEvent.CLOSE, this.onModuleClosed, this);
  }
  get isRunning(): boolean {
    return this._isRunning;
  }
  /** Opens one dialog after another. If none can open now, the queue stops until the next call. */
  start(): void {
    if (this._isRunning) return;
    this._isRunning = true;
    this.openFirst();
  }
  private openFirst(): void {
    while (this.tasks.length > 0 && this._canOpen()) {
      const [task] = this.tasks;
      // If dialogs can't open now, a battle has closed this one, so it stays in the queue.
      task.open(() => this.openNext(/* wasSeen */ this._canOpen()));
      const { moduleId } = task;
      if (moduleId === undefined) return; // Continues when the task calls back.
      this._isLoading = Boolean(GameModuleMgr.me.getModule(moduleId)?.isLoading);
      if (GameModuleMgr.me.isOpen(moduleId)) return;
      // The dialog had nothing to show and didn't open, so it won't fire a close event.
      this.tasks.shift();
    }
    this._isRunning = false;
    if (this.tasks.length === 0) this._onEmpty();
  }
  private onModuleOpened({ data }: AppEvent<FeatureId>): void {
    if (!this._isRunning || data !== this.tasks[0]?.moduleId) return;
    // The player has left the page while the dialog was loading, so it waits.
    if (this._isLoading && !this._canOpen()) GameModuleMgr.me.closeModule(data);
    else this._isLoading = false;
  }
  private onModuleClosed({ data }: AppEvent<FeatureId>): void {
    if (!this._isRunning || data !== this.tasks[0]?.moduleId) return;
    this.openNext(/* wasSeen */ !this._isLoading);
  }
  /** Continues after the first dialog has closed. If the player hasn't seen it, it opens again. */
  private openNext(wasSeen: boolean): void {
    if (wasSeen) this.tasks.shift();
    EnterFrameDispatcher.instance.callNextFrame(() => this.openFirst());
  }
}
