import { beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Engine2DStarter, EngineStarer } from './engineStarer';
import { AppEnvironment, HostEnvironment } from './environment';
import { ResVersionManager } from './resVersionManager';
import { UIResHelper } from './uiResHelper';

const started: string[] = [];
vi.mock('../../engine/start', () => ({
  startStage: async (_stage: unknown, _holder: unknown, ...size: number[]) =>
    void started.push(size.join('x')),
}));

const scope = globalThis as Record<string, any>;
let versions: ResVersionManager;
beforeEach(() => {
  started.length = 0;
  scope.game_js_vars = { resNameSalt: 'abcdefghijklmnopqrst' };
  scope.document = { getElementById: () => ({}) };
  versions = new ResVersionManager();
});

it('starts in order: hooks of the page, registered steps by their number, the stage, the application', async () => {
  Engine2DStarter.loadDefaultResData = false;
  const step = (name: string, ms: number) => (next: () => void) => {
    started.push(name);
    setTimeout(next, ms);
  };
  Engine2DStarter.registerInitFunc(step('b', 3), 5);
  Engine2DStarter.registerInitFunc(step('a', 6), 1);
  Engine2DStarter.registerInitFunc(step('c', 0), 5);
  Engine2DStarter.registerAfterInitFunc(step('after', 0), 0);
  for (const hook of ['beforeAppStart', 'beforeInitEngine', 'afterInitEngine'])
    scope[hook] = () => started.push(hook);
  await new Promise<void>((main) => EngineStarer.start(new Engine2DStarter(640, 1136), { main }));
  const order = 'beforeAppStart a b c after beforeInitEngine 640x1136 afterInitEngine';
  expect(started.join(' ')).toBe(order);
  expect(AppEnvironment.FRAME_RATE).toBe(60);

  // A hook or a step that fails ends the start.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const fail = (): void => {
    throw new Error('no');
  };
  const main = vi.fn();
  const start = () =>
    new Promise((failed) => EngineStarer.start(new Engine2DStarter(640, 1136), { main }, failed));
  scope.afterInitEngine = fail;
  await start();
  scope.afterInitEngine = undefined;
  Engine2DStarter.registerAfterInitFunc(fail, 1);
  await start();
  expect(main).not.toHaveBeenCalled();
});

it('resolves paths by version, CDN and package', () => {
  versions.setupPkgFiles([['res/own.png', '3']]);
  versions.setupCdn('https://cdn/');
  versions.addVersionConfig({ 'res/a.png': 7, 'res/own.png': 3, 'https://else/x.png': 1 });
  versions.addHashedVersionCfg('res/12~list.json');
  const cases: [string, string, string][] = [
    ['res/a.png', 'https://cdn/res/7~a.png', 'res/7~a.png'],
    ['res/own.png', 'res/3~own.png', 'res/3~own.png'],
    ['https://else/x.png', 'https://else/1~x.png', 'https://else/1~x.png'],
    ['res/list.json', 'https://cdn/res/12~list.json', 'res/12~list.json'],
    ['res/unknown.png', 'res/unknown.png', 'res/unknown.png'],
  ];
  for (const [path, far, near] of cases) {
    expect([versions.getVirtualUrl(path), versions.getVirtualUrl(path, false)]).toEqual([far, near]);
  }
});

it('scatters hashed names over folders and finds their versions by the plain path', () => {
  versions.useHashedUrl = true;
  const names = Array.from({ length: 400 }, (_, i) => versions.getHashedUrl(`res/${i}.png`));
  for (const name of names) expect(name).toMatch(/^res\/[0-9a-f]{2}\/[0-9a-f]{32}\.png$/);
  expect(new Set(names.map((name) => name.slice(4, 6))).size).toBeGreaterThan(150);
  expect(versions.getHashedUrl('plain')).toMatch(/^res\/..\/[0-9a-f]{32}$/);
  versions.addVersionConfig({ [names[5]]: 2 });
  expect(versions.getVirtualUrl('res/5.png')).toBe(names[5].replace(/(?=\w+\.png)/, '2~'));
  expect([versions.isContainUrl('res/5.png'), versions.isContainUrl('res/6.png')]).toEqual([true, false]);
});

it('finds pictures by path, or by name and frame in the resource list', () => {
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const list = new UIResHelper();
  list.parseResourceInfo({ resources: [{ name: 'common_json', url: 'assets/common.json' }] });
  const find = (source: string) => list.parseImageSourceInfo(source);
  expect(find('res/a.b.png')).toEqual({ imageUrl: 'res/a.b.png', subKey: null });
  expect(find('common_json.ok.png')).toEqual({ imageUrl: 'resource/assets/common.json', subKey: 'ok.png' });
  expect(find('nothing.ok')).toBeNull();
  expect(reports).toEqual(["can't find image info!nothing.ok"]);
  setErrorSink(null);
});

it('a host without a callback, or with a broken one, offers nothing', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  HostEnvironment.updateVar('funcUseFastBoot', () => {
    throw new Error('no');
  });
  HostEnvironment.updateVar('funcRecorderStop', (param) => param);
  expect([
    HostEnvironment.callFunc('funcUseFastBoot'),
    HostEnvironment.callFunc('funcRecorderStart'),
    HostEnvironment.callFunc('funcRecorderStop', 3),
  ]).toEqual([null, null, 3]);
  scope.game_js_vars = undefined;
  HostEnvironment.updateVar('gameVersion', '1.0.0');
  expect([HostEnvironment.getVar('gameVersion'), AppEnvironment.getGameVersion()]).toEqual([null, '0.0.0']);
});
