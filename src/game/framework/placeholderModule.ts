import { SystemPanels } from '../../framework/panels/systemPanels';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModule } from './gameModule';
import { GameModuleMgr } from './gameModuleMgr';

/** Holds the place of a screen whose code is on its way. The player sees a sign, and may choose another screen. */
export class PlaceholderModule extends GameModule {
  private get sign(): string {
    return `late${this.moduleID}`;
  }
  override get isLoading(): boolean {
    return this.isOpen;
  }
  override viewComplete(): void {
    SystemPanels.showLoading(this.sign, undefined, false);
  }
  override reopen(data: unknown): void {
    super.reopen(data);
    const { openModuleMap } = GameModuleMgr.me.$cntlr;
    openModuleMap.delete(this.moduleID);
    openModuleMap.set(this.moduleID, this);
  }
  override close(): void {
    SystemPanels.closeLoading(this.sign);
    super.close();
  }

  /** Called when the real screen has taken this place: it opens if the player has asked for it. */
  openReplacement(): void {
    if (!this.isOpen) return;
    const { moduleID: id, _openData: data, _child: child } = this;
    GameModuleMgr.me.$cntlr.openModuleMap.delete(id);
    // A screen that has nothing to show doesn't open. Those who wait for its end are told that it is closed.
    if (!GameModuleMgr.me.openUntyped(id, data, child)) GameModuleMgr.me.fire(ModuleEvent.CLOSE, id);
    SystemPanels.closeLoading(this.sign);
  }
}
