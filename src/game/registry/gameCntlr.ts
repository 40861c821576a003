import type { EventHandler } from '../../base/events';
import type { FeatureId, FeatureIdOf } from '../../base/ids';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIPackage } from '../../engine/ui/uiPackage';
import type { PanelDecoratorBase } from '../../framework/panels/panelDecorators';
import { SystemPanels } from '../../framework/panels/systemPanels';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { BaseCntlr, CntlrEvent, type ScreenClass } from '../../projectCore/modules/baseCntlr';
import { BaseView } from '../../projectCore/modules/baseView';
import { DecoratorMgr } from '../../projectCore/ui/decoratorMgr';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import { GameModuleMgr } from './gameModuleMgr';
import type { ScreenArgs } from './screenArgs';
import type { ScreenName } from './screenTable';
import { ServiceMgr } from './serviceMgr';

/** View of a screen of the game. */
export class GameView extends BaseView {}

/** Base class of all screen controllers. */
export class GameCntlr<U extends UIComponent = UIComponent, D = undefined> extends BaseCntlr<U, D> {
  /** Service with the same ID as the screen, or null. The misspelt name is established: don't correct it. */
  protected serivce: ServiceBase | null = null;
  private _decorators!: DecoratorMgr;

  /** `disposesUiOnHide`: otherwise the screen keeps its UI while it is closed. */
  constructor(
    uiClass: ScreenClass<U> | null = null,
    viewClass: (new () => BaseView) | null = null,
    disposesUiOnHide = true,
  ) {
    super(uiClass, viewClass, disposesUiOnHide);
    this._view.externClose = () => this.closeMe();
    this._decorators = new DecoratorMgr(
      { getContent: () => this._view.container, closeMe: () => this.closeMe() },
      this.uiName,
    );
  }
  protected override createDefaultView(): BaseView {
    return new GameView();
  }

  get ui(): U {
    return this._ui as U;
  }
  get serviceMgr(): ServiceMgr {
    return ServiceMgr.me;
  }
  setService(service: ServiceBase | null): void {
    this.serivce = service;
  }

  protected onAddDecorators(): void {}
  protected onDispose(): void {}

  // Hooks of pages, which are shown within another screen.

  /** Called when the player returns to this page. */
  protected onChildShow(): void {}
  /** Called when the player selects another page, which hides this one. */
  protected onChildHide(): void {}

  // Hooks of screens that contain pages.

  /** Called when the player selects a page. Its component may still be loading. */
  onPageSelected(_id: FeatureId): void {}
  /** Called when a page has loaded. */
  addChildUI(_id: number, _ui: UIComponent, _data: unknown): void {}
  removeChildUI(_id: number, _ui: UIComponent, _data: unknown): void {}

  override startup(): void {
    super.startup();
    this._decorators.startup();
    this.onAddDecorators();
  }

  /** Background images that must load before the screen opens, because it would be transparent without them. */
  protected get backgrounds(): string[] {
    return [];
  }
  /** Loads the textures of the screen's package, and its backgrounds, before the screen opens. */
  protected override load(done: () => void): void {
    const pkg = this.uiName ? UIPackage.getByName(this.uiName.split('.')[0]) : null;
    if (!pkg) {
      done();
      return;
    }
    let isLoaded = false;
    pkg.loadAtlases(() => {
      isLoaded = true;
      SystemPanels.closeLoading(this.uiName);
      done();
    }, this.backgrounds);
    // `loadAtlases` calls back immediately if the textures are cached. The loading indicator doesn't block input, so that
    // the player can choose another screen.
    if (!isLoaded) SystemPanels.showLoading(this.uiName, /* timeoutMs */ undefined, /* blocks */ false);
  }
  protected override onBuilt(): void {
    this._decorators.onInited();
  }

  override show(data: D): void {
    super.show(data);
    this._decorators.onShow();
    this._view.onResize();
  }
  override addToLayer(): void {
    super.addToLayer();
    if (this.isShow) this._decorators.addPanelFinished();
  }
  override hide(): void {
    SystemPanels.closeLoading(this.uiName);
    this._decorators.onDispose();
    super.hide();
  }

  childShow(): void {
    if (this._view.container.visible) return;
    this._view.container.visible = true;
    this.onChildShow();
  }
  childHide(): void {
    if (!this._view.container.visible) return;
    this._view.container.visible = false;
    this.onChildHide();
  }

  closeMe(): void {
    this.event.dispatch(CntlrEvent.CLOSE_ME);
  }
  /** Returns a function that closes the current instance of this screen, not one that is opened later. */
  protected closeCallback(): () => void {
    return GameModuleMgr.me.closeCallback(this.moduleID);
  }
  openModule<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): boolean {
    return GameModuleMgr.me.openModule(id, ...data);
  }
  addDecorator(decorator: PanelDecoratorBase): void {
    this._decorators.addDecorator(decorator);
  }
  removeDecorator(cls: new (...args: never[]) => PanelDecoratorBase): void {
    this._decorators.removeDecorator(cls);
  }

  override dispose(): void {
    this.onDispose();
    this._decorators.dispose();
    super.dispose();
  }

  // All below is unused so far, meant for screens that listen to a service by its ID.
  setServiceListener(
    id: FeatureId,
    method: ListenerMethod,
    event: string,
    handler: EventHandler,
    thisArg: unknown,
  ): void {
    ServiceMgr.me.setListener(id, method, event, handler, thisArg);
  }
}
