import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModuleMgr } from '../registry/gameModuleMgr';

/** Opens a module, and ends when it closes. */
export interface ModuleTask {
  moduleId: FeatureId;
  open: () => void;
}
/** Opens a dialog that isn't a module, and ends when it calls `onClosed`. */
export interface PanelTask {
  moduleId?: undefined;
  open: (onClosed: () => void) => void;
}
export type PopupTask = ModuleTask | PanelTask;

/** Dialogs that open automatically, each after the previous one was closed. */
export class PopupQueue<Task extends PopupTask = PopupTask> {
  readonly tasks: Task[] = [];
  /** True from the first dialog until the last one has closed. */
  private _isRunning = false;
  /** True while the module of the first task is loading. The player hasn't seen it yet. */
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
    this.openNext();
  }
  private openNext(): void {
    while (this.tasks.length > 0 && this._canOpen()) {
      const hasOpened = this.openDialog(this.tasks[0]);
      if (hasOpened) return; // Continues when the dialog closes.
      this.tasks.shift();
    }
    this._isRunning = false;
    if (this.tasks.length === 0) this._onEmpty();
  }
  /** Returns false if the dialog has nothing to show, so it didn't open. */
  private openDialog(task: PopupTask): boolean {
    if (task.moduleId === undefined) {
      // If no dialog can open when the panel closes, a battle has closed it before the player could read it.
      task.open(() => this.endTask(/* wasSeen */ this._canOpen()));
      return true;
    }
    task.open();
    this._isLoading = Boolean(GameModuleMgr.me.getModule(task.moduleId)?.isLoading);
    return GameModuleMgr.me.isOpen(task.moduleId);
  }
  private isFirstTask(moduleId: FeatureId): boolean {
    return this._isRunning && moduleId === this.tasks[0]?.moduleId;
  }
  private onModuleOpened({ data }: AppEvent<FeatureId>): void {
    if (!this.isFirstTask(data)) return;
    // The player has left the page while the dialog was loading, so it waits.
    if (this._isLoading && !this._canOpen()) GameModuleMgr.me.closeModule(data);
    else this._isLoading = false;
  }
  private onModuleClosed({ data }: AppEvent<FeatureId>): void {
    if (this.isFirstTask(data)) this.endTask(/* wasSeen */ !this._isLoading);
  }
  /** Continues after a dialog has closed. If the player hasn't seen it, it stays in the queue and opens again. */
  private endTask(wasSeen: boolean): void {
    if (wasSeen) this.tasks.shift();
    EnterFrameDispatcher.instance.callNextFrame(() => this.openNext());
  }
}
