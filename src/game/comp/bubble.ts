import type { UIComponent } from '../../engine/ui/uiComponent';
import { ClickOutPanelCloseDecorator } from '../../framework/panels/panelDecorators';
import { GameCntlr } from '../framework/gameCntlr';

/** Left edge of a bubble in the middle over its anchor, moved aside where it would leave the screen. */
export const bubbleLeft = (anchor: number, width: number, room: number): number =>
  Math.max(0, Math.min(anchor - width / 2, room - width));

/** A screen that is no more than a bubble: the others stay bright, and any press beside it closes it. */
export class BubbleScreenCntlr<U extends UIComponent, D> extends GameCntlr<U, D> {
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
