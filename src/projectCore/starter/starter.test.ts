import { beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Engine2DStarter, EngineStarer } from './engineStarer';
import { AppEnvironment, HostEnvironment } from './environment';
import { ResVersionManager } from './resVersionManager';
import { UIResHelper } from './uiResHelper';

const log: string[] = [];
vi.mock('../../engine/start', () => ({
  startStage: async (_stage: unknown, _holder: unknown, ...size: number[]) => void log.push(size.join('x')),
}));

const globals = globalThis as Record<string, any>;
let versions: ResVersionManager;
beforeEach(() => {
  log.length = 0;
  globals.game_js_vars = { resNameSalt: 'abcdefghijklmnopqrst' };
  globals.document = { getElementById: () => ({}) };
  versions = new ResVersionManager();
});

it('runs page hooks, init functions by their order, the stage and the application', async () => {
  Engine2DStarter.loadDefaultResData = false;
  const createStep = (name: string, delayMs: number) => (next: () => void) => {
    log.push(name);
    setTimeout(next, delayMs);
  };
  Engine2DStarter.registerInitFunc(createStep('b', 3), 5);
  Engine2DStarter.registerInitFunc(createStep('a', 6), 1);
  Engine2DStarter.registerInitFunc(createStep('c', 0), 5);
  Engine2DStarter.registerAfterInitFunc(createStep('after', 0), 0);
  for (const hook of ['beforeAppStart', 'beforeInitEngine', 'afterInitEngine'])
    globals[hook] = () => log.push(hook);
  await new Promise<void>((main) => EngineStarer.start(new Engine2DStarter(640, 1136), { main }));
  const order = 'beforeAppStart a b c after beforeInitEngine 640x1136 afterInitEngine';
  expect(log.join(' ')).toBe(order);
  expect(AppEnvironment.FRAME_RATE).toBe(60);

  // A hook or an init function that throws aborts the start.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const throwError = (): void => {
    throw new Error('no');
  };
  const main = vi.fn();
  const start = () =>
    new Promise((failed) => EngineStarer.start(new Engine2DStarter(640, 1136), { main }, failed));
  globals.afterInitEngine = throwError;
  await start();
  globals.afterInitEngine = undefined;
  Engine2DStarter.registerAfterInitFunc(throwError, 1);
  await start();
  expect(main).not.toHaveBeenCalled();
});

it('maps paths to URLs by version, CDN and application package', () => {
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
  for (const [path, cdnUrl, localUrl] of cases) {
    expect([versions.getVirtualUrl(path), versions.getVirtualUrl(path, false)]).toEqual([cdnUrl, localUrl]);
  }
});

it('spreads hashed names over folders, and finds their versions by the plain path', () => {
  versions.useHashedUrl = true;
  const names = Array.from({ length: 400 }, (_, i) => versions.getHashedUrl(`res/${i}.png`));
  for (const name of names) expect(name).toMatch(/^res\/[0-9a-f]{2}\/[0-9a-f]{32}\.png$/);
  expect(new Set(names.map((name) => name.slice(4, 6))).size).toBeGreaterThan(150);
  expect(versions.getHashedUrl('plain')).toMatch(/^res\/..\/[0-9a-f]{32}$/);
  versions.addVersionConfig({ [names[5]]: 2 });
  expect(versions.getVirtualUrl('res/5.png')).toBe(names[5].replace(/(?=\w+\.png)/, '2~'));
  expect([versions.isContainUrl('res/5.png'), versions.isContainUrl('res/6.png')]).toEqual([true, false]);
});

it('finds images by path, or by name and frame in the resource list', () => {
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const helper = new UIResHelper();
  helper.parseResourceInfo({ resources: [{ name: 'common_json', url: 'assets/common.json' }] });
  const parse = (source: string) => helper.parseImageSourceInfo(source);
  expect(parse('res/a.b.png')).toEqual({ imageUrl: 'res/a.b.png', subKey: null });
  expect(parse('common_json.ok.png')).toEqual({ imageUrl: 'resource/assets/common.json', subKey: 'ok.png' });
  expect(parse('nothing.ok')).toBeNull();
  expect(reports).toEqual(["can't find image info!nothing.ok"]);
  setErrorSink(null);
});

it('returns null for host callbacks that are missing or throw', () => {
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
  globals.game_js_vars = undefined;
  HostEnvironment.updateVar('gameVersion', '1.0.0');
  expect([HostEnvironment.getVar('gameVersion'), AppEnvironment.getGameVersion()]).toEqual([null, '0.0.0']);
});
