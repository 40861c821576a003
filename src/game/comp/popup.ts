import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIText } from '../../engine/ui/uiText';
import {
  ClickOutPanelCloseDecorator,
  ClickOutPanelInLayerCloseDecorator,
} from '../../framework/panels/panelDecorators';
import type { ScreenClass } from '../../projectCore/modules/baseCntlr';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { GameCntlr } from '../framework/gameCntlr';
import { type Frame, FrameCntlr } from './common/panels';
import { registerComponents } from './compCntlr';

interface PopupPlan {
  binder: { bindAll(): void };
  /** The classes with logic that stand for components of the package. */
  logic?: { readonly URL: string }[];
  /** With this, presses in other layers don't close the popup. */
  inLayer?: boolean;
}

/** A panel that closes by its cross and by a press beside it. */
export class PopupCntlr<U extends UIComponent = any, D = undefined> extends GameCntlr<U, D> {
  constructor(
    screen: ScreenClass<U>,
    private readonly _plan: PopupPlan,
  ) {
    super(screen);
  }
  /** The frame with the title and the close button. Screens without a frame never ask for it. */
  protected get panel(): Frame {
    return this.ui.children
      .map((child) => (child as GameComponent).cntlr)
      .find((cntlr) => cntlr instanceof FrameCntlr) as Frame;
  }
  /**
   * Makes the window lower when `part` doesn't need all its room: layouts are drawn for the longest content. `min` is
   * the height that the things beside `part` need.
   */
  protected fitHeight(part: UIText | UIComponent, min = 0): void {
    const { ui } = this;
    const needed = part instanceof UIText ? part.textHeight : part.contentSize()[1];
    const height = ui.height - part.height + Math.ceil(Math.max(needed, min));
    ui.height = Math.min(height, ui.sourceHeight);
    this._view.onResize();
  }
  protected override onAddDecorators(): void {
    this.addDecorator(
      this._plan.inLayer ? new ClickOutPanelInLayerCloseDecorator() : new ClickOutPanelCloseDecorator(),
    );
  }
  protected override onBindGCompents(): void {
    this._plan.binder.bindAll();
    registerComponents(...(this._plan.logic ?? []));
  }
  protected override onBuildComplete(): void {
    const { panel } = this;
    if (panel) panel.closeHandler = () => this.closeMe();
  }
}
