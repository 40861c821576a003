import { SystemPanels } from '../../framework/panels/systemPanels';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModule } from './gameModule';
import { GameModuleMgr } from './gameModuleMgr';

/** Placeholder for a screen whose code is still loading. Shows a loading indicator that doesn't block input. */
export class PlaceholderModule extends GameModule {
  private get loadingKey(): string {
    return `late${this.moduleID}`;
  }
  override get isLoading(): boolean {
    return this.isOpen;
  }
  override viewComplete(): void {
    SystemPanels.showLoading(this.loadingKey, /* ms */ undefined, /* blocks */ false);
  }
  override reopen(data: unknown): void {
    super.reopen(data);
    // Moves the module to the end, because the screens open in this order later.
    const { openModuleMap } = GameModuleMgr.me.$cntlr;
    openModuleMap.delete(this.moduleID);
    openModuleMap.set(this.moduleID, this);
  }
  override close(): void {
    SystemPanels.closeLoading(this.loadingKey);
    super.close();
  }

  /** Called after the loaded screen has replaced this placeholder. Opens it if the player has requested it. */
  openReplacement(): void {
    if (!this.isOpen) return;
    const { moduleID: id, _openData: data, _child: child } = this;
    GameModuleMgr.me.$cntlr.openModuleMap.delete(id);
    // Notifies listeners that the screen is closed if it refuses to open.
    if (!GameModuleMgr.me.openUntyped(id, data, child)) GameModuleMgr.me.fire(ModuleEvent.CLOSE, id);
    SystemPanels.closeLoading(this.loadingKey);
  }
}
