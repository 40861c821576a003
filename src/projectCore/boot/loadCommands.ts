import { AppSimpleCommand } from '../../base/commands';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';
import { UserInfo } from '../../protocol/records/userInfo';
import { BootTaskUtils } from '../config/bootTaskUtils';
import { loadText } from '../config/loadOnce';
import { Loggers, WebErrorFormatter } from '../logs/loggers';

export class LoadFguiPkgCommand extends AppSimpleCommand {
  private _loaded = false;

  override execute(): void {
    BootTaskUtils.loadFGuiPkg(() => {
      this._loaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._loaded;
  }
  override getName(): string {
    return 'loadUICfg';
  }
}

export class LoadProtoCfgCommand extends AppSimpleCommand {
  private _loaded = false;

  getProtoCfgPath(): string {
    return 'res/proto.json';
  }
  override execute(): void {
    const read = (text: string): void => ProtoCfgParser.instance.buildFromString(text);
    loadText(this.getProtoCfgPath(), read, () => {
      this._loaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._loaded;
  }
  override getName(): string {
    return 'loadPropCfg';
  }
}

/** Whatever nobody caught is reported too. */
export class InitGlobalErrorCaughtCommand extends AppSimpleCommand {
  override execute(): void {
    window.onerror = (message, _source, line, column, error) => {
      const stack = error ? JSON.stringify(WebErrorFormatter.format(error.stack)) : 'null';
      const text = `UserUID:${UserInfo.userUID}${message}|${line}|${column}|${stack}`;
      // The text is passed as the error, too. Else the stack of this handler would count, which is the same for all
      // faults, and only the first of them would be told.
      Loggers.error(text, text);
      return true;
    };
    window.addEventListener('unhandledrejection', (event) =>
      Loggers.error('unhandled rejection', event.reason),
    );
    this.success();
  }
}
