import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ByteWriter } from '../../base/bytes';
import { ObjectUtils } from '../../base/objectUtils';
import { setErrorSink } from '../../base/report';
import { ConfigParser } from '../../data/configParser';
import type { TableName } from '../../data/rows';
import { AssetManager } from '../../framework/assets/assetManager';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';
import { WorkerUtils } from '../../framework/utils/workerUtils';
import { ProtoCfgParser } from '../../protocol/codec/protoCfgParser';
import { UserInfo } from '../../protocol/records/userInfo';
import { LoadProtoCfgCommand } from '../boot/loadCommands';
import { HttpUtils } from '../net/httpUtils';
import { ResVersionManager } from '../starter/resVersionManager';
import { BootTaskUtils } from './bootTaskUtils';
import { loadCompressedText } from './compressedData';
import { loadText } from './loadAssetData';
import { RandomNameUtils } from './randomNames';
import { SingletonTaskUtils } from './singletonTasks';
import { FGuiUIPackageLoadHelper } from './uiPackages';

const files: Record<string, Uint8Array | undefined> = {};
const reports: string[] = [];
const gzip = (value: unknown) => ObjectUtils.gzip(typeof value === 'string' ? value : JSON.stringify(value));
const createPackage = (name: string) => ({
  id: name.padEnd(8, '0'),
  name,
  items: [],
  atlases: [{ file: 'res/x.png' }],
});

beforeEach(() => {
  vi.useFakeTimers();
  reports.length = 0;
  setErrorSink((title) => reports.push(title));
  vi.stubGlobal('fetch', async (address: string) => {
    const file = files[address];
    return new Response(file as BodyInit, { status: file ? 200 : 404 });
  });
  AssetManager.instance.policy.reloadWhenFail = false;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setErrorSink(null);
});

it('runs a shared task once for all callers', () => {
  let finish = (): void => {};
  const task = vi.fn((done: () => void) => {
    finish = done;
  });
  const order: number[] = [];
  SingletonTaskUtils.registerTask(90, task);
  SingletonTaskUtils.doTask([], () => order.push(0));
  SingletonTaskUtils.doSingleTask(90, () => order.push(1));
  SingletonTaskUtils.doTask([90, 90], () => order.push(2));
  finish();
  SingletonTaskUtils.doSingleTask(90, () => order.push(3));
  expect(order).toEqual([0, 1, 2, 3]);
  expect(task).toHaveBeenCalledTimes(1);
});

it('selects the configuration for the exact version, or for older, current or newer clients', () => {
  const [exact, same, newer, older] = ['own', 'same', 'newer', 'older'].map((verFile) => ({ verFile }));
  const cfg = {
    versionCfg: { '9.9': exact },
    onlineVer: '1.0.9',
    onlineVerCfg: same,
    newerVerCfg: newer,
    olderVerCfg: older,
  };
  const cases = { '9.9': exact, '1.0.9': same, '1.0.11': newer, '1.0': older, '1.0.9.0': newer };
  for (const [gameVersion, { verFile }] of Object.entries(cases)) {
    const mainVersion = [{ js: [], verFile: '' }];
    vi.stubGlobal('game_js_vars', { webCfgFullPath: 'cfg.json', gameVersion, mainVersion });
    vi.spyOn(HttpUtils, 'send').mockImplementation((_path, _request, callback) => callback!(cfg));
    BootTaskUtils.getServerCfgData(() => {});
    expect(mainVersion[0].verFile).toBe(verFile);
  }
});

it('replaces whole tables by patches, and repeats a corrupt download', async () => {
  // Decompression in the background fails asynchronously.
  vi.spyOn(WorkerUtils, 'running', 'get').mockReturnValue(true);
  files['res/config.data'] = new Uint8Array([1, 2, 3]);
  files['res/patch.json'] = new TextEncoder().encode('{"hero":[{"id":9}]}');
  files['res/patch.bin'] = gzip({ shop: [] });
  UserInfo.clientCfg = { cfgPatch: ['res/patch.json', 'res/patch.bin', 'res/patch.txt'] };
  const done = vi.fn();
  BootTaskUtils.parseConfigData(done);
  await vi.advanceTimersByTimeAsync(1500);
  expect(done).not.toHaveBeenCalled();
  files['res/config.data'] = gzip({ hero: [{ id: 1 }, { id: 2 }], unit: [{ id: 3 }] });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(done).toHaveBeenCalledTimes(1);
  const tables = ConfigParser.mainConfigParser!;
  expect(['hero', 'unit', 'none'].map((key) => tables.getData(key as TableName))).toEqual([
    [{ id: 9 }],
    [{ id: 3 }],
    null,
  ]);
  expect(reports).toEqual([
    "can't find json patch file!",
    'load compressed file fail!res/config.data, invalid gzip data',
    'config.data read error! no table none',
  ]);
});

it('waits for required text files until they arrive intact', async () => {
  const command = new LoadProtoCfgCommand();
  command.execute();
  await vi.advanceTimersByTimeAsync(500);
  files['res/proto.json'] = new TextEncoder().encode('{"p":{"_1_');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(command.hasSuccess()).toBe(false);
  files['res/proto.json'] = new TextEncoder().encode('{"p":{"_1_9":{"s":0,"w":[]}},"t":{}}');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(command.hasSuccess()).toBe(true);
  expect(ProtoCfgParser.instance.getProtoInfo('_1_9')).toBeDefined();
  expect(reports).toEqual([expect.stringContaining("res/proto.json can't be read")]);

  const done = vi.fn();
  loadText('res/nothing.json', JSON.parse, done, { isRequired: false });
  await vi.advanceTimersByTimeAsync(10);
  expect(done).toHaveBeenCalledOnce();
});

it('serves the files of a bundle from memory', async () => {
  files['res/battle/battlecfg.data'] = gzip([['res/battle/a.json', { speed: 3 }]]);
  files['res/battle/avatars.data'] = gzip([]);
  await new Promise<void>((done) => BootTaskUtils.loadBattleCfgData(done));
  AssetManager.instance.clearAsset('res/battle/a.json');
  const callback = vi.fn();
  AssetManager.instance.loadAsset('res/battle/a.json', callback, null, 'json');
  expect(callback).toHaveBeenCalledTimes(1);
  expect(AssetManager.instance.getAssetWrapper('res/battle/a.json').data).toEqual({ speed: 3 });
});

it('loads UI packages from the bundle or by name, and calls back also if one is missing', async () => {
  const writer = new ByteWriter().writeShort(3);
  const texts = [JSON.stringify(createPackage('One')), '{broken', JSON.stringify(createPackage('Two'))];
  for (const [i, text] of texts.entries()) {
    const bytes = new TextEncoder().encode(text);
    writer.writeUTF(['One', 'Bad', 'Two'][i]).writeInt(bytes.length).writeBytes(bytes);
  }
  files['res/ui/fguipkg.bin'] = ObjectUtils.gzip(writer.toBytes());
  await new Promise<void>((done) => BootTaskUtils.loadFGuiPkg(done));
  files['res/ui/skin/Three.bin'] = new TextEncoder().encode(JSON.stringify(createPackage('Three')));
  const results: unknown[] = [];
  for (const name of ['Two', 'Three', 'Three', 'Three', 'Four']) {
    FGuiUIPackageLoadHelper.loadPkg(name, ({ uiPkg, atlasList }) => results.push(uiPkg?.name, ...atlasList));
  }
  expect(results).toEqual(['Two', 'res/x.png']);
  await vi.advanceTimersByTimeAsync(10);
  // The missing package fails first.
  expect(results.slice(2)).toEqual([undefined, ...Array(3).fill(['Three', 'res/x.png']).flat()]);
  expect(reports).toEqual([
    "ui package res/ui/skin/Bad.bin can't be read",
    expect.stringContaining('Four.bin'),
  ]);
});

it('reads zip files through the file system of the host, and repeats all steps after a failure', async () => {
  const codes = { download: [1, 0, 0, 0], unzip: [2, 0, 0], read: [3, 0] };
  MiniFsSystem.setPlatform({
    download: (path, callback) => callback(codes.download.shift()!, null, null, `tmp/${path}`),
    unzip: (zip, folder, _version, callback) => callback(codes.unzip.shift()!, `${zip}/${folder}`, ['a.bin']),
    readPkgFile: (path, asText, callback) => callback(codes.read.shift()!, asText ? path : new Uint8Array()),
  });
  vi.spyOn(ResVersionManager.instance, 'isContainUrl').mockImplementation((path) => path === 'res/a.zip');
  const callback = vi.fn();
  loadCompressedText('res/a.bin', callback);
  await vi.advanceTimersByTimeAsync(2900);
  expect(callback).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  MiniFsSystem.setPlatform(null);
  expect(callback.mock.calls).toEqual([['tmp/res/a.zip/res/a/a.bin']]);
  expect(reports).toEqual([
    'load zip fail!res/a.zip,1',
    'unzip fail!res/a.zip,2',
    'read unzip file fail!tmp/res/a.zip/res/a/a.bin,3',
  ]);
});

it('combines names of two parts, uses a number before the list has loaded, and prefers offered names', async () => {
  expect(RandomNameUtils.getRandomName()).toMatch(/^rand\d{1,5}$/);
  files['names.bin'] = gzip('大\n!split!\n王\n!split!\n多余\n');
  await new Promise<void>((done) => RandomNameUtils.initRandomName('names.bin', done));
  expect(RandomNameUtils.getRandomName()).toBe('大王');
  RandomNameUtils.setOfferedNames(['大王1', '大王2']);
  expect(Array.from({ length: 3 }, () => RandomNameUtils.getRandomName())).toEqual([
    '大王1',
    '大王2',
    '大王1',
  ]);
  RandomNameUtils.setOfferedNames([]);
});
