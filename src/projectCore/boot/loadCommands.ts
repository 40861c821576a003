import { AppSimpleCommand } from '../../base/commands';
import { reportOnce } from '../../base/report';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';
import { UserInfo } from '../../protocol/records/userInfo';
import { BootTaskUtils, loadOnce } from '../config/bootTaskUtils';
import { Loggers, WebErrorFormatter } from '../logs/loggers';

const RETRY_MS = 1000;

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
    this.load();
    this.success();
  }
  override hasSuccess(): boolean {
    return this._loaded;
  }
  override getName(): string {
    return 'loadPropCfg';
  }

  /** Without it nothing can be asked of the server: it is fetched until it comes whole. */
  private load(anew = false): void {
    const read = (text: string | null): void => {
      try {
        ProtoCfgParser.instance.buildFromString(text ?? '');
        this._loaded = true;
      } catch (error) {
        // Without a text the loader has told why already.
        if (text) reportOnce(`message schema: ${(error as Error).message}`);
        setTimeout(() => this.load(true), RETRY_MS);
      }
    };
    loadOnce(this.getProtoCfgPath(), 'text', read, anew);
  }
}

/** Whatever nobody caught is reported too. */
export class InitGlobalErrorCaughtCommand extends AppSimpleCommand {
  override execute(): void {
    window.onerror = (message, _source, line, column, error) => {
      const stack = error ? JSON.stringify(WebErrorFormatter.format(error.stack)) : 'null';
      const text = `UserUID:${UserInfo.userUID}${message}|${line}|${column}|${stack}`;
      // As the error too: the stack of this handler is the same for all faults, and only one of them would be told.
      Loggers.error(text, text);
      return true;
    };
    window.addEventListener('unhandledrejection', (event) =>
      Loggers.error('unhandled rejection', event.reason),
    );
    this.success();
  }
}
