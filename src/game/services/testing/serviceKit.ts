// Runs services without a server. Tests set the tables and the player data, and answer the requests.

import { vi } from 'vitest';
import { AppEventDispatcher } from '../../../base/events';
import type { StoredValueType } from '../../../base/ids';
import { ConfigParser } from '../../../data/configParser';
import { FeatureId } from '../../../data/features';
import type { TableName, TableRow } from '../../../data/rows';
import { DataService } from '../../../data/tables';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import type { ServiceBase } from '../../../framework/services/serviceBase';
import { ProtoCfgNetUtils } from '../../../projectCore/net/protoCfgNetUtils';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';

export type TestTables = { [K in TableName]?: Partial<TableRow<K>>[] };

export interface SentRequest {
  id: string;
  request: any;
  /** Responds to the request, as the server would. */
  answer: (reply: object) => void;
}

const mapValues = <T, R>(values: Record<string, T>, convert: (value: T) => R): Record<string, R> =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, convert(value)]));

/** Replaces the tables, the player data, the server and all services. A new kit replaces the previous one. */
export class ServiceKit {
  readonly sent: SentRequest[] = [];
  /** Texts that were shown to the player for a moment. */
  readonly toasts: string[] = [];
  /** Features that are still locked. */
  readonly lockedFeatures = new Set<FeatureId>();
  private readonly _services = new Map<number, any>();

  /** `playerData` has the stored values by type and ID. */
  constructor(tables: TestTables = {}, playerData: Record<number, Record<number, unknown>> = {}) {
    const parser = new ConfigParser();
    parser.addPatchCfg(tables as Record<string, object[]>);
    DataService.instance.setupData(parser);
    UserGenericData.instance.clearAllListeners();
    UserGenericData.instance.initData(
      mapValues(playerData, (values) => mapValues(values, (value) => JSON.stringify(value))),
    );
    vi.spyOn(ServiceMgr.me, 'getService').mockImplementation(
      (id) => this._services.get(id) ?? this.fakeService(id),
    );
    vi.spyOn(FloatTipsManager.instance, 'addFloatTips').mockImplementation((text) => {
      this.toasts.push(String(text));
    });
    vi.spyOn(ProtoCfgNetUtils, 'send').mockImplementation((id, request, answer) => {
      this.sent.push({ id, request, answer: (reply) => answer?.(reply as never) });
    });
    this.fakeService(FeatureId.ModuleOpen, {
      tryModuleOpen: (id: FeatureId) => !this.lockedFeatures.has(id),
      isShowEntry: () => true,
      checkOnWaitOpen: () => false,
    });
    this.fakeService(FeatureId.BattleEvent, { stage: 'none', hasBattleForeground: () => false });
  }

  /** Replaces a service by an event dispatcher with the given members. */
  fakeService<T extends object>(id: FeatureId, members: T = {} as T): AppEventDispatcher & T {
    // Unlike `Object.assign`, this keeps getters.
    const service = Object.defineProperties(
      new AppEventDispatcher(),
      Object.getOwnPropertyDescriptors(members),
    ) as AppEventDispatcher & T;
    this._services.set(id, service);
    return service;
  }
  /** Starts a real service, as the app does. */
  start<T extends ServiceBase>(service: T): T {
    service.init();
    this._services.set(service.getModuleId(), service);
    service.afterInit();
    return service;
  }
  /** Changes a value of the player data, as the server would. Null deletes it. */
  push(type: number, id: number, value: unknown): void {
    UserGenericData.instance._syncSevData(type, id, value === null ? null : JSON.stringify(value));
    serviceOf('UserDataService').fire('UDE_pushUserGenDataChanged', { type: type as StoredValueType, id });
  }
}
