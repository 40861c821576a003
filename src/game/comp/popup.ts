import type { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import {
  ClickOutPanelCloseDecorator,
  ClickOutPanelInLayerCloseDecorator,
} from '../../framework/panels/panelDecorators';
import type { ScreenClass } from '../../moduleframe/baseCntlr';
import { GameCntlr } from '../framework/gameCntlr';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { bindLogic, cntlrOf } from './compCntlr';

/** Presses belong to the popup that was opened last; those below it stay. */
const onTop = (id: number): boolean =>
  GameModuleMgr.me
    .getModuleList()
    .filter((open) => GameModuleMgr.me.getParentModuleId(open) === 0)
    .at(-1) === id;
class ClickOutAnywhere extends ClickOutPanelCloseDecorator {
  constructor(private readonly _id: () => number) {
    super();
  }
  protected override ignores(_target: Node): boolean {
    return !onTop(this._id());
  }
}
class ClickOutInLayer extends ClickOutPanelInLayerCloseDecorator {
  constructor(private readonly _id: () => number) {
    super();
  }
  protected override ignores(target: Node): boolean {
    return !onTop(this._id()) || super.ignores(target);
  }
}

export interface PopupPlan {
  binder: { bindAll(): void };
  /** Classes with logic for components of the package. */
  logic?: { readonly URL: string }[];
  /** Name of the frame with the close button; empty without one. */
  frame?: string;
  /** Presses in other layers leave it open. */
  inLayer?: boolean;
}

/** A panel that closes by its cross and by a press beside it. */
export class PopupCntlr<U extends UIComponent = any, D = any> extends GameCntlr<U, D> {
  constructor(
    screen: ScreenClass<U>,
    private readonly _plan: PopupPlan,
  ) {
    super(screen);
  }
  protected get panel(): any {
    return cntlrOf(this.ui.getChild(this._plan.frame ?? 'comp_panelbg'));
  }
  protected override onAddDecorators(): void {
    const id = (): number => this.moduleID;
    this.addDecorator(this._plan.inLayer ? new ClickOutInLayer(id) : new ClickOutAnywhere(id));
  }
  protected override onBindGCompents(): void {
    this._plan.binder.bindAll();
    bindLogic(...(this._plan.logic ?? []));
  }
  protected override onBuildComplete(): void {
    const { panel } = this;
    if (panel) panel.closeHandler = () => this.closeMe();
  }
}
