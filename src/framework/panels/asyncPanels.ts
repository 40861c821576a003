// Panels that load their packages and images before they open.

import { reportError } from '../../base/report';
import { UniqueIdGenerator } from '../../base/uniqueId';
import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIPackage } from '../../engine/ui/uiPackage';
import { LayerManager } from './layerManager';
import type { PanelDecoratorBase } from './panelDecorators';
import { DISPOSE, type IPanel, PanelManager } from './panelManager';
import { SystemPanels } from './systemPanels';

/** Component class that the content build generates. */
export interface UIClass<T extends UIComponent = UIComponent> {
  new (): T;
  readonly URL: string;
  readonly pkgName: string;
  readonly resName: string;
  createInstance(): T | null;
}

type PackageLoader = (name: string, done: () => void) => void;
let loadPackage: PackageLoader = (_name, done) => done();

/** Sets the loader for packages that weren't loaded at startup. */
export function setPackageLoader(loader: PackageLoader): void {
  loadPackage = loader;
}

/** Loads a package and its atlases. Calls back also if they are missing. */
function preparePackage(name: string, done: () => void): void {
  const loadAtlases = (): void => {
    const pkg = UIPackage.getByName(name);
    if (pkg) pkg.loadAtlases(done);
    else done();
  };
  if (UIPackage.getByName(name)) loadAtlases();
  else loadPackage(name, loadAtlases);
}

/** Loads a component's package and images, then creates the component. */
export class PanelFGuiComponent<T extends UIComponent = UIComponent> extends Node {
  ui: T | null = null;

  constructor(
    uiClass: UIClass<T>,
    private readonly _callback: ((component: never) => void) | null = null,
    bind: (() => void) | null = null,
    private readonly _isFullScreen = false,
  ) {
    super();
    const build = (): void => {
      if (this.destroyed) return;
      bind?.();
      this.ui = uiClass.createInstance();
      if (!this.ui) return;
      this.addChild(this.ui.node);
      if (this._isFullScreen) LayerManager.instance.stage.on('resize', this.fitToStage, this);
      this.fitToStage();
      this.onLoaded();
      this._callback?.(this as never);
    };
    preparePackage(uiClass.pkgName, build);
  }

  /** Called when the component exists, before the callback of the constructor. */
  protected onLoaded(): void {}

  override destroy(): void {
    if (this.destroyed) return;
    LayerManager.instance.stage.off('resize', this.fitToStage, this);
    this.ui?.dispose();
    super.destroy();
  }

  private fitToStage(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    if (this._isFullScreen) this.ui?.setSize(logicWidth, logicHeight);
    this.width = this.ui?.width ?? 0;
    this.height = this.ui?.height ?? 0;
  }
}

type DecoratorClass = new () => PanelDecoratorBase;

/** Base of panels that load their content, then open on a layer. */
export abstract class AsyncLoadPanel implements IPanel {
  /** Decorators that every panel gets when it opens. */
  static defaultDecoratorList: DecoratorClass[] = [];
  layerType = 'popupcustom';
  hasMask = true;
  isAnnouncement = false;
  /** Whether a click outside the panel closes it. */
  closesOnOutsideClick = true;
  protected readonly _content = new Node();
  protected readonly _decorators: PanelDecoratorBase[] = [];
  private readonly _loadingKey = `panel ${UniqueIdGenerator.nextId()}`;
  private _isDisposed = false;
  private _onClose: (() => void) | null = null;

  getContent(): Node {
    return this._content;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  _externCheckNeedClose(): boolean {
    return this.closesOnOutsideClick;
  }

  addDecorator(decorator: PanelDecoratorBase): void {
    decorator.bindPanel(this);
    this._decorators.push(decorator);
  }

  /** Shows the loading indicator while the panel loads, then opens it. */
  showWithLoadingSprite(layer = this.layerType): this {
    this.layerType = layer;
    PanelManager.instance.loadingPanels.add(this);
    SystemPanels.showLoading(this._loadingKey);
    this.load(() => {
      this.endLoading();
      if (!this._isDisposed) this.open();
    });
    return this;
  }
  showWithCallback(_data: unknown, onClose: (() => void) | null = null, thisArg: unknown = null): this {
    this._onClose = onClose && (() => onClose.call(thisArg));
    return this.showWithLoadingSprite();
  }

  closeMe(): void {
    PanelManager.instance.removePanel(this, DISPOSE);
  }

  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this.endLoading();
    this.callDecorators('dispose');
    this.onDispose();
    this._content.destroy();
    this._onClose?.();
  }

  protected abstract load(done: () => void): void;
  /** Called when the panel's components exist, before it is shown. */
  protected onCreated(): void {}
  /** Called before the panel's components are destroyed. */
  protected onDispose(): void {}

  private endLoading(): void {
    PanelManager.instance.loadingPanels.delete(this);
    SystemPanels.closeLoading(this._loadingKey);
  }

  private open(): void {
    for (const cls of AsyncLoadPanel.defaultDecoratorList) this.addDecorator(new cls());
    this.onCreated();
    this.callDecorators('onInited');
    PanelManager.instance.addPanel(
      this,
      LayerManager.instance.get2dLayerByType(this.layerType),
      this.hasMask,
    );
    this.callDecorators('onShow');
    this.callDecorators('addPanelFinished');
  }

  /** Calls a hook of all decorators, also if one of them throws. */
  private callDecorators(hook: 'onInited' | 'onShow' | 'addPanelFinished' | 'dispose'): void {
    for (const decorator of this._decorators) {
      try {
        decorator[hook]();
      } catch (error) {
        reportError(`${decorator.constructor.name} of ${this.constructor.name}: ${hook}`, error);
      }
    }
  }
}

/** Panel with one component in the centre of the screen. */
export class AsyncFguiPanel<T extends UIComponent = UIComponent> extends AsyncLoadPanel {
  ui!: T;

  constructor(private readonly _uiClass: UIClass<T>) {
    super();
  }

  /** Registers component classes before the component is created. */
  protected bind(done: () => void): void {
    done();
  }

  protected override load(done: () => void): void {
    const build = (): void => {
      this.createUi();
      done();
    };
    this.bind(() => preparePackage(this._uiClass.pkgName, build));
  }
  private createUi(): void {
    if (this.hasDisposed()) return;
    const ui = this._uiClass.createInstance();
    if (!ui) {
      // Without its component, only the panel's mask would cover the screen.
      this.dispose();
      return;
    }
    this.ui = ui;
    this._content.addChild(ui.node);
    this.centerContent();
    LayerManager.instance.stage.on('resize', this.centerContent, this);
  }

  override dispose(): void {
    LayerManager.instance.stage.off('resize', this.centerContent, this);
    super.dispose();
    this.ui?.dispose();
  }

  private centerContent(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._content.width = this.ui.width;
    this._content.height = this.ui.height;
    this._content.x = (logicWidth - this.ui.width) / 2;
    this._content.y = (logicHeight - this.ui.height) / 2;
  }
}
