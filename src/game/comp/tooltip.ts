import type { PointerData } from '../../engine/display/pointer';
import { ScrollEvent } from '../../engine/ui/scrollPane';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';
import {
  ClickOutPanelCloseDecorator,
  DefaultPanelOpenEffectDecorator,
} from '../../framework/panels/panelDecorators';
import { GameCntlr } from '../registry/gameCntlr';

/** Returns the x position of a tooltip that is centred on its anchor, but stays on the screen. */
export const getTooltipX = (anchor: number, width: number, screenWidth: number): number =>
  Math.max(0, Math.min(anchor - width / 2, screenWidth - width));

/**
 * Closes a tooltip as soon as a press begins outside it, because a tap on another target opens the next tooltip. Also
 * closes it when a list around its target scrolls.
 */
class TooltipCloseDecorator extends ClickOutPanelCloseDecorator {
  private _scrollingParents: UIComponent[] = [];

  constructor(private readonly _getTarget: () => UIObject | undefined) {
    super();
  }
  override addPanelFinished(): void {
    super.addPanelFinished();
    for (let parent = this._getTarget()?.parent; parent; parent = parent.parent)
      if (parent.scrollPane) this._scrollingParents.push(parent);
    for (const parent of this._scrollingParents) parent.on(ScrollEvent.SCROLL, this.closePanel, this);
  }
  override onDispose(): void {
    super.onDispose();
    for (const parent of this._scrollingParents.splice(0))
      parent.off(ScrollEvent.SCROLL, this.closePanel, this);
  }
  protected override onDown(event: { data: PointerData }): void {
    super.onDown(event);
    if (!this._isPressOutside) return;
    // The click would open the same tooltip again.
    const targetNode = this._getTarget()?.displayObject;
    if (targetNode && event.data.target?.testAncestors(targetNode))
      LayerManager.instance.stage.pointer.cancelClicks();
    this.closePanel();
  }
}

/** Screen that consists of a tooltip for `target`. It doesn't dim other screens, and closes at any press outside or scroll. */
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
  protected override isOpaque(): boolean {
    return false;
  }
  protected override onAddDecorators(): void {
    this.removeDecorator(DefaultPanelOpenEffectDecorator); // The opening animation of dialogs.
    this.addDecorator(new TooltipCloseDecorator(() => this._data?.target));
  }
}
