import { PointerType } from '../../../engine/display/pointer';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModule } from '../../framework/gameModule';
import { PlaceholderBinder, PlaceholderMain } from '../../ui/Placeholder';

class PlaceholderCntlr extends GameCntlr<PlaceholderMain> {
  constructor() {
    super(PlaceholderMain);
  }
  protected override onBindGCompents(): void {
    PlaceholderBinder.bindAll();
  }
  protected override setListeners(_flag: boolean, method: ListenerMethod): void {
    this.ui.btn_close.displayObject[method](PointerType.CLICK, this.closeMe, this);
  }
}

/** Stands for every screen that is not built yet. */
export class PlaceholderModule extends GameModule<PlaceholderCntlr> {
  constructor() {
    super(PlaceholderCntlr);
  }
}
