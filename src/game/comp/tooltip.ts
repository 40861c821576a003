import type { PointerData } from '../../engine/display/pointer';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import { ClickOutPanelCloseDecorator } from '../../framework/panels/panelDecorators';
import { GameCntlr } from '../registry/gameCntlr';

/** Returns the x position of a tooltip that is centred on its anchor, but stays on the screen. */
export const getTooltipX = (anchor: number, width: number, screenWidth: number): number =>
  Math.max(0, Math.min(anchor - width / 2, screenWidth - width));

/**
 * Closes a tooltip as soon as a press begins outside it. The tooltip can't stay at a list that scrolls, and a tap on
 * another target opens the next tooltip.
 */
class PressOutsideCloseDecorator extends ClickOutPanelCloseDecorator {
  constructor(private readonly _getTarget: () => UIObject | undefined) {
    super();
  }
  protected override onDown(event: { data: PointerData }): void {
    super.onDown(event);
    if (!this._pressStartedOutside) return;
    // The click would open the same tooltip again.
    const targetNode = this._getTarget()?.displayObject;
    if (targetNode && event.data.target?.testAncestors(targetNode))
      LayerManager.instance.stage.pointer.cancelClicks();
    this.closePanel();
  }
}

/** Screen that consists of a tooltip for `target`. It doesn't dim other screens, and closes at any press outside. */
export class TooltipScreenCntlr<U extends UIComponent, D extends { target: UIObject }> extends GameCntlr<
  U,
  D | null
> {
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
    this.addDecorator(new PressOutsideCloseDecorator(() => this._data?.target));
  }
}
