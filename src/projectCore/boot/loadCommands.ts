import { AppSimpleCommand } from '../../base/commands';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';
import { UserInfo } from '../../protocol/records/userInfo';
import { BootTaskUtils } from '../config/bootTaskUtils';
import { loadText } from '../config/loadAssetData';
import { Loggers, WebErrorFormatter } from '../logs/loggers';

/** Loads the packages of the user interface. Later commands can start while they are loading. */
export class LoadFguiPkgCommand extends AppSimpleCommand {
  private _isLoaded = false;

  override execute(): void {
    BootTaskUtils.loadFGuiPkg(() => {
      this._isLoaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._isLoaded;
  }
  override getName(): string {
    return 'loadUICfg';
  }
}

/** Loads the formats of all messages. Later commands can start while they are loading. */
export class LoadProtoCfgCommand extends AppSimpleCommand {
  private _isLoaded = false;

  getProtoCfgPath(): string {
    return 'res/proto.json';
  }
  override execute(): void {
    const parse = (text: string): void => ProtoCfgParser.instance.buildFromString(text);
    loadText(this.getProtoCfgPath(), parse, () => {
      this._isLoaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._isLoaded;
  }
  /** "Prop" instead of "Proto", as in earlier logs. */
  override getName(): string {
    return 'loadPropCfg';
  }
}

/** Reports uncaught errors and unhandled rejections. */
export class InitGlobalErrorCaughtCommand extends AppSimpleCommand {
  override execute(): void {
    window.onerror = (message, _source, line, column, error) => {
      const stack = error ? JSON.stringify(WebErrorFormatter.format(error.stack)) : 'null';
      // Fixed format of the logs: the message follows the ID directly.
      const text = `UserUID:${UserInfo.userUID}${message}|${line}|${column}|${stack}`;
      // Passes the text as the error, too. Otherwise the stack of this handler would be reported, which is the same for
      // all errors, and duplicates are dropped.
      Loggers.error(text, text);
      return true;
    };
    window.addEventListener('unhandledrejection', (event) =>
      Loggers.error('unhandled rejection', event.reason),
    );
    this.success();
  }
}
