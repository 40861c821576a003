import type { PointerData } from '../../engine/display/pointer';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { ClickOutPanelCloseDecorator } from '../../framework/panels/panelDecorators';
import { GameCntlr } from '../framework/gameCntlr';

/** Returns the x position of a tooltip that is centred on its anchor, but stays on the screen. */
export const getTooltipX = (anchor: number, width: number, screenWidth: number): number =>
  Math.max(0, Math.min(anchor - width / 2, screenWidth - width));

/**
 * Closes a tooltip as soon as a press begins outside it. The tooltip can't stay at a list that scrolls, and a tap on
 * another target opens the next tooltip.
 */
class PressOutsideCloseDecorator extends ClickOutPanelCloseDecorator {
  protected override onDown(event: { data: PointerData }): void {
    super.onDown(event);
    if (this._pressStartedOutside) this.closePanel();
  }
}

/** Screen that consists of a tooltip. It doesn't dim other screens, and closes at any press outside. */
export class TooltipScreenCntlr<U extends UIComponent, D> extends GameCntlr<U, D> {
  protected override getLayerType(): string {
    return 'tips';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onAddDecorators(): void {
    this.addDecorator(new PressOutsideCloseDecorator());
  }
}
