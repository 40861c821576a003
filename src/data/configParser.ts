import { reportError } from '../base/report';

type Tables = Record<string, any[]>;

/** Configuration tables by name. A patch replaces a whole table. */
export class ConfigParser {
  /** Tables that the title screen has loaded, until the game takes them over. */
  static mainConfigParser: ConfigParser | null = null;
  private _tables: Tables = {};
  private readonly _patches: Tables = {};

  buildFromString(text: string): void {
    this._tables = JSON.parse(text);
  }
  addPatchCfg(tables: Tables): void {
    Object.assign(this._patches, tables);
  }
  getData<T = any>(key: string): T[] | null {
    const table = this._patches[key] ?? this._tables[key];
    if (!table) reportError(`config.data read error! no table ${key}`);
    return table ?? null;
  }
}
