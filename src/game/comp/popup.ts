import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIText } from '../../engine/ui/uiText';
import {
  ClickOutPanelCloseDecorator,
  ClickOutPanelInLayerCloseDecorator,
} from '../../framework/panels/panelDecorators';
import type { ScreenClass } from '../../projectCore/modules/baseCntlr';
import type { GameComponent } from '../../projectCore/ui/gameComponent';
import { GameCntlr } from '../registry/gameCntlr';
import { type Frame, FrameCntlr } from './common/panels';
import { registerComponents } from './componentCntlr';

interface PopupOptions {
  binder: { bindAll(): void };
  /** Classes with controllers, which replace components of the package. */
  logic?: { readonly URL: string }[];
  /** If true, taps in other layers don't close the popup. */
  ignoresTapsInOtherLayers?: boolean;
}

/** Panel that closes at its close button and at taps outside. */
export class PopupCntlr<U extends UIComponent = UIComponent, D = undefined> extends GameCntlr<U, D> {
  constructor(
    screen: ScreenClass<U>,
    private readonly _options: PopupOptions,
  ) {
    super(screen);
  }
  /** Frame with the title and the close button. Undefined for screens without a frame, which must not use it. */
  protected get panel(): Frame {
    return this.ui.children
      .map((child) => (child as GameComponent).cntlr)
      .find((cntlr): cntlr is Frame => cntlr instanceof FrameCntlr)!;
  }
  /**
   * Reduces the height of the popup if `child` needs less than the layout reserves for the longest content.
   * `minHeight` is the height that elements next to `child` require.
   */
  protected fitHeight(child: UIText | UIComponent, minHeight = 0): void {
    const { ui } = this;
    const contentHeight = child instanceof UIText ? child.textHeight : child.contentSize()[1];
    const height = ui.height - child.height + Math.ceil(Math.max(contentHeight, minHeight));
    this.setHeight(Math.min(height, ui.designHeight));
  }
  protected setHeight(height: number): void {
    this.ui.height = height;
    this._view.onResize();
  }
  protected override onAddDecorators(): void {
    this.addDecorator(
      this._options.ignoresTapsInOtherLayers
        ? new ClickOutPanelInLayerCloseDecorator()
        : new ClickOutPanelCloseDecorator(),
    );
  }
  protected override onBindGCompents(): void {
    this._options.binder.bindAll();
    registerComponents(...(this._options.logic ?? []));
  }
  protected override onBuildComplete(): void {
    const { panel } = this;
    if (panel) panel.closeHandler = () => this.closeMe();
  }
}
