import { reportError } from '../base/report';
import type { TableName, TableRow, Tables } from './rows';

/** Configuration tables by name. A patch replaces a whole table. */
export class ConfigParser {
  /** Tables that the title screen has loaded, until the game takes them over. */
  static mainConfigParser: ConfigParser | null = null;
  private _tables: Partial<Tables> = {};
  private readonly _patches: Partial<Tables> = {};

  buildFromString(text: string): void {
    this._tables = JSON.parse(text);
  }
  addPatchCfg(tables: Partial<Tables>): void {
    Object.assign(this._patches, tables);
  }
  getData<K extends TableName>(key: K): readonly TableRow<K>[] | null {
    const table = this._patches[key] ?? this._tables[key];
    if (!table) reportError(`config.data read error! no table ${key}`);
    return table ?? null;
  }
}
