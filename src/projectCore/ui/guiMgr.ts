import { fontSettings } from '../../engine/text/fonts';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIConfig } from '../../engine/ui/uiConfig';
import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AppUILibrary } from '../../framework/panels/uiUtils';
import { LogUtil } from '../logs/logHelper';
import { loadTTFFont } from './ttfFont';

/** Configures the UI runtime, and creates components of its packages. */
export class GUIMgr {
  static readonly me = new GUIMgr();
  static defaultFont = 'body';
  static defaultBtnSound = 'res/login/button.mp3';
  private _hasStarted = false;

  startup(): this {
    if (this._hasStarted) return this;
    this._hasStarted = true;
    this.onSetDefaultFont();
    UIConfig.buttonSound = GUIMgr.defaultBtnSound;
    return this;
  }
  /** Applies `defaultFont` to all texts without a font. */
  onSetDefaultFont(): void {
    if (AppUILibrary.USE_DEFAULT_FONT) fontSettings.defaultFont = GUIMgr.defaultFont;
  }

  // All below is unused so far, meant for screens that are created by package and component name.
  static packageFileExtension = 'bin';

  loadTTFFont(path: string, callback: ((isLoaded: boolean) => void) | null = null): void {
    loadTTFFont(path, (code, family) => {
      if (code === 0 && family) this.setDefaultFont(family);
      callback?.(code === 0);
    });
  }
  setDefaultFont(name: string): void {
    GUIMgr.defaultFont = name;
    this.onSetDefaultFont();
  }

  getDirPath(name: string, dir: string): string {
    return `res/${dir}/${name}`;
  }
  getFilePath(name: string, dir: string, extension = 'png'): string {
    return `${this.getDirPath(name, dir)}.${extension}`;
  }
  getGUIDirPath(name: string): string {
    return this.getDirPath(name, 'ui/skin');
  }
  getGUITexPath(name: string, index = 0): string {
    return `${this.getGUIDirPath(name)}_atlas${index}.png`;
  }
  getGUIDataPath(name: string): string {
    return `${this.getGUIDirPath(name)}.${GUIMgr.packageFileExtension}`;
  }

  createView(pkgName: string, resName: string): UIComponent | null {
    return this.createObj(pkgName, resName);
  }
  /** Creates a component with the given class, or with the class that is registered for it. */
  createObj(pkgName: string, resName: string, userClass?: UIComponentClass): UIComponent | null {
    if (!UIPackage.getByName(pkgName)) {
      LogUtil.w(`fgui的包不存在  pkgName:${pkgName}`);
      return null;
    }
    const object = UIFactory.createObject(pkgName, resName, userClass);
    if (!object) LogUtil.w(`fgui的包 pkgName:${pkgName} 没有找到对应的组件:${resName}`);
    return object;
  }
  bindGCompent(url: string, cls: UIComponentClass): void {
    UIFactory.registerClass(url, cls);
  }
}
