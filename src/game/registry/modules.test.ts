import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { AppEventDispatcher } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { GameModule } from './gameModule';
import { GameModuleMgr } from './gameModuleMgr';
import { MDispatchMgr } from './mDispatchMgr';

const modules = GameModuleMgr.me;
const log: string[] = [];

class TestModule extends GameModule {
  refuses = false;
  override canOpen(): boolean {
    return !this.refuses;
  }
  override onOpenFail(): void {
    log.push(`${this.moduleID} refused`);
  }
  protected override onOpen(): void {
    log.push(`${this.moduleID} ${JSON.stringify(this._openData)}`);
  }
}
const [LOBBY, HOST, PAGE, FIRST, SECOND, UNKNOWN] = [100, 200, 201, 300, 301, 7] as FeatureId[];
const register = (id: FeatureId, parent?: FeatureId): TestModule => {
  const module = new TestModule();
  module.$setParentModuleID(parent);
  modules.$cntlr.register(id, module);
  return module;
};

beforeAll(() => {
  for (const [id, parent] of [[LOBBY], [HOST, LOBBY], [PAGE, HOST], [FIRST], [SECOND]]) register(id, parent);
  modules.$cntlr.startup();
  for (const type of [ModuleEvent.OPEN, ModuleEvent.CLOSE])
    modules.on(type, ({ data }) => log.push(`${type} ${data}`));
});
beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  modules.openUntyped(LOBBY);
  modules.closeModuleAll();
  modules.closeModule(HOST);
  log.length = 0;
});

it('a child opens through its closed parents and closes with them', () => {
  expect(modules.openUntyped(PAGE, { tab: 1 })).toBe(true);
  expect(log).toEqual(['GME_openModule 200', '200 undefined', 'GME_openModule 201', '201 {"tab":1}']);
  expect(modules.openUntyped(PAGE, { tab: 2 })).toBe(true);
  expect(log).toHaveLength(4);
  expect(modules.getModuleList()).toEqual([100, 200, 201]);
  expect([
    modules.hasOtherModule(LOBBY),
    modules.getParentModuleId(PAGE),
    modules.getParentModuleId(UNKNOWN),
  ]).toEqual([true, 200, -1]);
  modules.closeModule(HOST);
  expect(log.slice(4)).toEqual(['GME_closeModule 201', 'GME_closeModule 200']);
});

it('the lobby stays open, refused and unknown modules stay closed', () => {
  modules.openUntyped(FIRST);
  modules.openUntyped(SECOND);
  expect(modules.closeModule(LOBBY)).toBe(false);
  modules.closeModuleAll([LOBBY, SECOND]);
  expect(modules.getModuleList()).toEqual([100, 301]);
  const first = modules.getModule<TestModule>(FIRST)!;
  first.refuses = true;
  expect([modules.openUntyped(FIRST), modules.openUntyped(UNKNOWN), modules.closeModule(FIRST)]).toEqual([
    false,
    false,
    false,
  ]);
  expect(log.at(-1)).toBe('300 refused');
  register(FIRST);
  expect(modules.getModule(FIRST)).toBe(first);
});

it('equal events are fired once, after a delay', () => {
  class Source extends AppEventDispatcher {
    declare readonly eventTypes: { a: number };
  }
  const source = new Source();
  const fired: unknown[] = [];
  source.on('a', ({ data }) => {
    fired.push(data);
    if (fired.length === 1) MDispatchMgr.me.dispatch(source, 'a', 9);
  });
  for (const data of [5, 5, undefined, 6]) MDispatchMgr.me.dispatch(source, 'a', data);
  MDispatchMgr.me.onEnterFrame();
  expect(fired).toEqual([5, 6]);
  expect(EnterFrameDispatcher.instance.hasEventListener(MDispatchMgr.me)).toBe(true);
  MDispatchMgr.me.onEnterFrame();
  expect(fired).toEqual([5, 6, 9]);
  expect(EnterFrameDispatcher.instance.hasEventListener(MDispatchMgr.me)).toBe(false);
});
