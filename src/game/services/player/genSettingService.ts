import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { UserGenericData } from '../../../protocol/records/userGenericData';

const BATCH_DELAY_MS = 500;

/** Stores the player's settings on the server, as JSON by key. Changes are sent in batches. */
export abstract class GenSettingService extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & {
    SCE_settingChange: { settingKey: number; newValue: unknown };
  };
  private readonly _values = new Map<number, unknown>();
  private _changedKeys = new Set<number>();
  private _timer: ReturnType<typeof setTimeout> | null = null;

  protected abstract getGenDataType(): StoredValueType;

  /** Returns the value of a setting, or the default if it was never changed or can't be parsed. */
  getOrDefault<T>(key: number, defaultValue: T): T {
    if (this._values.has(key)) return this._values.get(key) as T;
    const text = UserGenericData.instance.getData(this.getGenDataType(), key);
    if (text === null || text === '') return defaultValue;
    try {
      // Settings are stored as JSON within a JSON string, which `getData` decodes only once.
      const value = typeof text === 'string' ? JSON.parse(text) : text;
      this._values.set(key, value);
      return value;
    } catch (error) {
      reportError(`settingItemParseFail!${text}`, error);
      return defaultValue;
    }
  }

  updateSetting(settingKey: number, newValue: unknown): void {
    this._values.set(settingKey, newValue);
    this._changedKeys.add(settingKey);
    this._timer ??= setTimeout(() => this.sendChanges(), BATCH_DELAY_MS);
    this.fire('SCE_settingChange', { settingKey, newValue });
  }

  /** Sends all settings that have changed since the last call. */
  private sendChanges(): void {
    this._timer = null;
    const keys = [...this._changedKeys].sort((a, b) => a - b);
    this._changedKeys = new Set();
    for (const key of keys) {
      const value = this._values.get(key);
      const valueText = value === undefined || value === null ? '' : JSON.stringify(value);
      GenProtoSendHelper.instance.GenUserChangeSettingItem(key, valueText, ({ result }) => {
        if (result !== 0) reportError(`update setting fail!${result}`);
      });
    }
  }
}
