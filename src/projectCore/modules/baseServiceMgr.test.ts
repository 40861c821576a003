import { afterEach, beforeEach, expect, it } from 'vitest';
import type { FeatureId } from '../../base/ids';
import { setErrorSink } from '../../base/report';
import { ServiceBase } from '../../framework/services/serviceBase';
import { BaseServiceMgr } from './baseServiceMgr';

const log: string[] = [];
beforeEach(() => {
  log.length = 0;
  setErrorSink((title) => log.push(title));
});
afterEach(() => setErrorSink(null));

class TestService extends ServiceBase {
  constructor(
    private readonly _id: number,
    readonly isAsync = false,
    private readonly _types: [type: number, child: number] = [0, 0],
  ) {
    super();
  }
  override getModuleId(): FeatureId {
    return this._id as FeatureId;
  }
  override getModuleType(): number {
    return this._types[0];
  }
  override getModuleChildType(): number {
    return this._types[1];
  }
  override childInit(): void {
    log.push(`start ${this._id}`);
    if (!this.isAsync) super.childInit();
  }
  override afterInit(): void {
    log.push(`after ${this._id}`);
  }
}

it('starts services sequentially, each after the previous one is ready', () => {
  const services = new BaseServiceMgr();
  const isAsync = new TestService(2, true);
  const gold = new TestService(3, false, [1, 7]);
  for (const service of [new TestService(1), isAsync, isAsync, new TestService(0), null, gold])
    services.register(service);
  services.startup(null, () => log.push('all'));
  services.startup(null, () => log.push('never'));
  expect(services.getBaseService(1)).not.toBeNull();
  expect(services.getBaseService(2)).toBeNull();
  isAsync.notifyInited();
  isAsync.notifyInited();
  expect(log).toEqual([
    '重复注册service  moduleID:2!',
    '注册service获取到无效的moduleID  moduleID:0!',
    'start 1',
    'start 2',
    'serviceManager 已经启动过了!',
    'start 3',
    'after 1',
    'after 2',
    'after 3',
    'all',
  ]);
  expect(services.getMaterialService(7)).toBe(gold);
  expect(services.getBaseService(3)).toBe(gold);
});

it('stops at a service that fails, and keeps the services before it', () => {
  const services = new BaseServiceMgr();
  const failing = new TestService(2, true);
  for (const service of [new TestService(1), failing, new TestService(3)]) services.register(service);
  services.startup(null, () => log.push('never'));
  failing.notifyError('no data');
  expect(log).toEqual(['start 1', 'start 2', '[TestService]no data']);
  expect([1, 2, 3].map((id) => services.getBaseService(id) !== null)).toEqual([true, false, false]);
});
