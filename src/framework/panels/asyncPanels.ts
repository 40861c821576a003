// Panels that load what they need before they open.

import { reportError } from '../../base/report';
import { UniqueIdGenerator } from '../../base/uniqueId';
import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIPackage } from '../../engine/ui/uiPackage';
import { LayerManager } from './layerManager';
import type { PanelDecoratorBase } from './panelDecorators';
import { type IPanel, PanelManager } from './panelManager';
import { SystemPanels } from './systemPanels';

/** A component class as the content build writes it. */
export interface UIClass<T extends UIComponent = UIComponent> {
  new (): T;
  readonly URL: string;
  readonly pkgName: string;
  readonly resName: string;
  createInstance(): T | null;
}

type PackageLoader = (name: string, done: () => void) => void;
let loadPackage: PackageLoader = (_name, done) => done();

/** For packages that did not come with the others. */
export function setPackageLoader(loader: PackageLoader): void {
  loadPackage = loader;
}

/** Calls back with the package and its pictures there, or without them when they are missing. */
function preparePackage(name: string, done: () => void): void {
  const loadPictures = (): void => {
    const pkg = UIPackage.getByName(name);
    if (pkg) pkg.loadAtlases(done);
    else done();
  };
  if (UIPackage.getByName(name)) loadPictures();
  else loadPackage(name, loadPictures);
}

/** Loads a component's package and pictures, then builds it. */
export class PanelFGuiComponent<T extends UIComponent = UIComponent> extends Node {
  ui: T | null = null;

  constructor(
    uiClass: UIClass<T>,
    private readonly _loaded: ((component: any) => void) | null = null,
    bind: (() => void) | null = null,
    private readonly _fullScreen = false,
  ) {
    super();
    const build = (): void => {
      if (this.destroyed) return;
      bind?.();
      this.ui = uiClass.createInstance();
      if (!this.ui) return;
      this.addChild(this.ui.node);
      if (this._fullScreen) LayerManager.instance.stage.on('resize', this.fill, this);
      this.fill();
      this.onLoaded();
      this._loaded?.(this);
    };
    preparePackage(uiClass.pkgName, build);
  }

  protected onLoaded(): void {}

  override destroy(): void {
    if (this.destroyed) return;
    LayerManager.instance.stage.off('resize', this.fill, this);
    this.ui?.dispose();
    super.destroy();
  }

  private fill(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    if (this._fullScreen) this.ui?.setSize(logicWidth, logicHeight);
    this.width = this.ui?.width ?? 0;
    this.height = this.ui?.height ?? 0;
  }
}

type DecoratorClass = new () => PanelDecoratorBase;

/** Base of all panels that open by themselves on a layer. */
export abstract class AsyncLoadPanel implements IPanel {
  /** Given to every panel that is opened afterwards. */
  static defaultDecoratorList: DecoratorClass[] = [];
  layerType = 'popupcustom';
  hasMask = true;
  isAnnouncement = false;
  /** A press beside the panel closes it. */
  closeOutside = true;
  protected readonly _content = new Node();
  protected readonly _decorators: PanelDecoratorBase[] = [];
  private readonly _loadingKey = `panel ${UniqueIdGenerator.nextId()}`;
  private _disposed = false;
  private _onClose: (() => void) | null = null;

  getContent(): Node {
    return this._content;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  _externCheckNeedClose(): boolean {
    return this.closeOutside;
  }

  addDecorator(decorator: PanelDecoratorBase): void {
    decorator.bindPanel(this);
    this._decorators.push(decorator);
  }

  /** Loads with a busy sign, then opens. */
  showWithLoadingSprite(layer = this.layerType): this {
    this.layerType = layer;
    PanelManager.instance.loadingPanels.add(this);
    SystemPanels.showLoading(this._loadingKey);
    this.load(() => {
      this.endLoading();
      if (!this._disposed) this.open();
    });
    return this;
  }
  showWithCallback(_data: unknown, onClose: (() => void) | null = null, target: unknown = null): this {
    this._onClose = onClose && (() => onClose.call(target));
    return this.showWithLoadingSprite();
  }

  closeMe(): void {
    PanelManager.instance.removePanel(this, true);
  }

  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this.endLoading();
    this.callDecorators('dispose');
    this.onDispose();
    this._content.destroy();
    this._onClose?.();
  }

  protected abstract load(done: () => void): void;
  /** The panel's parts exist, it is not shown yet. */
  protected onCreated(): void {}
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

  /** One that fails does not keep the others from their work. */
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

/** A panel over one component, in the middle of the screen. */
export class AsyncFguiPanel<T extends UIComponent = UIComponent> extends AsyncLoadPanel {
  ui!: T;

  constructor(private readonly _uiClass: UIClass<T>) {
    super();
  }

  /** Registers component classes; runs before the component is created. */
  protected bind(done: () => void): void {
    done();
  }

  protected override load(done: () => void): void {
    this.bind(() => {
      const build = (): void => {
        const ui = this.hasDisposed() ? null : this._uiClass.createInstance();
        if (ui) {
          this.ui = ui;
          this._content.addChild(ui.node);
          this.center();
          LayerManager.instance.stage.on('resize', this.center, this);
        }
        // A panel whose component can't be made would cover the screen with nothing but its mask.
        else this.dispose();
        done();
      };
      preparePackage(this._uiClass.pkgName, build);
    });
  }

  override dispose(): void {
    LayerManager.instance.stage.off('resize', this.center, this);
    super.dispose();
    this.ui?.dispose();
  }

  private center(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._content.width = this.ui.width;
    this._content.height = this.ui.height;
    this._content.x = (logicWidth - this.ui.width) / 2;
    this._content.y = (logicHeight - this.ui.height) / 2;
  }
}
