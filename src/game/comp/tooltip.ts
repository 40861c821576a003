import type { UIComponent } from '../../engine/ui/uiComponent';
import { ClickOutPanelCloseDecorator } from '../../framework/panels/panelDecorators';
import { GameCntlr } from '../framework/gameCntlr';

/** Returns the x position of a tooltip that is centred on its anchor, but stays on the screen. */
export const getTooltipX = (anchor: number, width: number, screenWidth: number): number =>
  Math.max(0, Math.min(anchor - width / 2, screenWidth - width));

/** Screen that consists of a tooltip. It doesn't dim other screens, and closes at any tap outside. */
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
    this.addDecorator(new ClickOutPanelCloseDecorator());
  }
}
