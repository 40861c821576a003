// Loads the data files that the game needs before its lobby opens.

import { GzipUtils } from '../../base/gzipUtils';
import { reportError } from '../../base/report';
import { ConfigParser } from '../../data/configParser';
import { fontSettings } from '../../engine/text/fonts';
import { AssetManager, CacheManager } from '../../framework/assets/assetManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { type ClientCfg, UserInfo } from '../../protocol/records/userInfo';
import { HttpUtils } from '../net/httpUtils';
import { HostEnvironment, type MainVersion } from '../starter/environment';
import { ResVersionManager } from '../starter/resVersionManager';
import { UIResHelper } from '../starter/uiResHelper';
import { loadTTFFont } from '../ui/ttfFont';
import { loadCompressedData } from './compressedData';
import { loadOnce, loadText } from './loadOnce';
import { loadPackageBundle } from './uiPackages';

type Done = () => void;
/** Name and content. */
type CachedFile = [string, unknown];

interface VersionCfg extends Partial<Record<(typeof COPIED_KEYS)[number], string>> {
  verFile?: string;
  verFileA?: string;
  verFileB?: string;
  clientCfg?: ClientCfg;
}
interface ServerCfg {
  versionCfg?: Record<string, VersionCfg>;
  onlineVer?: string;
  onlineVerCfg?: VersionCfg;
  newerVerCfg?: VersionCfg;
  olderVerCfg?: VersionCfg;
}

const COPIED_KEYS = [
  'websocketProtocol',
  'gatewayHost',
  'webProtocol',
  'webHost',
  'webRelativePath',
  'cdnList',
] as const;

/** Numbers between dots; a missing one counts as smaller than any. */
function compareVersions(a: string, b: string): number {
  const left = a.split('.').map(Number);
  const right = b.split('.').map(Number);
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    if (left[i] !== right[i]) return left[i] === undefined || left[i] < right[i] ? -1 : 1;
  }
  return 0;
}

function pickVersionCfg(cfg: ServerCfg, version: string): VersionCfg | undefined {
  const own = cfg.versionCfg?.[version];
  if (own || !cfg.onlineVer) return own;
  if (version === cfg.onlineVer) return cfg.onlineVerCfg;
  return compareVersions(version, cfg.onlineVer) > 0 ? cfg.newerVerCfg : cfg.olderVerCfg;
}

/** Version files are Base64 of gzip, or plain JSON. */
export function readVersionFile(text: string): Record<string, string> {
  return JSON.parse(text.startsWith('{') ? text : GzipUtils.decompressStr2Str(text));
}

/** The result calls `done` when it has been called `count` times. */
export function waitForAll(count: number, done: Done): Done {
  let left = count;
  if (left === 0) done();
  return () => {
    if (--left === 0) done();
  };
}

export const BootTaskUtils = {
  parseConfigData(callback: Done, path = 'res/config.data'): void {
    const parser = new ConfigParser();
    const patches = UserInfo.clientCfg.cfgPatch ?? [];
    const part = waitForAll(1 + patches.length, callback);
    loadCompressedData(
      path,
      (text: string) => {
        parser.buildFromString(text);
        ConfigParser.mainConfigParser = parser;
        part();
      },
      true,
      false,
    );
    for (const patch of patches) {
      if (patch.endsWith('.json')) {
        loadOnce<Record<string, any[]>>(patch, 'json', (tables) => {
          if (tables) parser.addPatchCfg(tables);
          part();
        });
      } else if (patch.endsWith('.bin')) {
        loadCompressedData(
          patch,
          (text: string | null) => {
            try {
              if (text) parser.addPatchCfg(JSON.parse(text));
            } catch (error) {
              reportError(`patch ${patch} is no JSON`, error);
            }
            part();
          },
          true,
          false,
          false,
        );
      } else {
        reportError("can't find json patch file!");
        part();
      }
    }
  },

  /** Scripts of battles until the main part takes them. */
  battleFiles: [] as CachedFile[],
  /** All scripts of battles, and the figures that act in them. */
  loadBattleCfgData(callback: Done, paths = ['res/battle/battlecfg.data', 'res/battle/avatars.data']): void {
    const part = waitForAll(paths.length, callback);
    for (const path of paths)
      BootTaskUtils.loadCachedData(
        path,
        (loaded) => {
          BootTaskUtils.battleFiles.push(...loaded);
          part();
        },
        true,
      );
  },
  /** Many small files in one: later loads of their paths are served from memory. */
  loadCachedData(path: string, callback: (files: CachedFile[]) => void, keep = false): void {
    loadCompressedData(
      path,
      (text: string) => {
        const files: CachedFile[] = JSON.parse(text);
        for (const [name, value] of files) {
          if (keep) {
            CacheManager.instance.cache(name, 'json', value);
            CacheManager.instance.markAssetAlwaysKeep(name);
          } else AssetManager.instance.getResLoader().cacheRes(name, 'json', value);
        }
        callback(files);
      },
      true,
      false,
    );
  },

  loadFGuiPkg(callback: Done, path = 'res/ui/fguipkg.bin'): void {
    loadPackageBundle(path, callback);
  },

  getServerCfgData(callback: Done): void {
    const path = HostEnvironment.getVar('webCfgFullPath');
    if (!path) {
      callback();
      return;
    }
    HttpUtils.send(
      path,
      {},
      (cfg: ServerCfg) => {
        applyServerCfg(cfg);
        callback();
      },
      false,
    );
  },

  /** The main entry's class, when its script is there. */
  getMainCls(): (new () => { main(content: object): void }) | null {
    return (globalThis as Record<string, any>).MainEntry ?? null;
  },

  // Unused so far: for a start with packed atlases, a font of its own, or a choice of versions.
  loadAtlasData(callback: Done, path = 'resource/assets/atlas.data'): void {
    BootTaskUtils.loadCachedData(path, callback);
  },

  /** The font becomes the one of all texts that name none. */
  loadTTFData(callback: Done, path = 'res/defaultFont.ttf'): void {
    loadTTFFont(path, (code, family) => {
      if (code === 0 && family) fontSettings.defaultFont = family;
      callback();
    });
  },

  loadMain(callback: Done): void {
    const versions = HostEnvironment.getVar('mainVersion') ?? [];
    const version = versions[UserInfo.clientCfg.useVersionB ? 1 : 0];
    if (version) loadMainVersion(version, callback);
    else loadBundledMain(callback);
  },
};

let bundledMain: (() => Promise<unknown>) | null = null;
const RETRY_MS = 3000;

/** For hosts that name no build of the main part: it came with the page and defines the main entry when called. */
export function setMainLoader(load: () => Promise<unknown>): void {
  bundledMain = load;
}

export function loadBundledMain(callback: Done): void {
  if (BootTaskUtils.getMainCls()) callback();
  else if (!bundledMain) reportError('加载main失败!');
  else {
    bundledMain().then(callback, (error) => {
      reportError('加载main失败!', error);
      setTimeout(() => loadBundledMain(callback), RETRY_MS);
    });
  }
}

/** Version data and resource list of a build, then its scripts, unless they came with the first ones. */
export function loadMainVersion(version: MainVersion, callback: Done): void {
  const versions = ResVersionManager.instance;
  const part = waitForAll(2, () => {
    if (BootTaskUtils.getMainCls()) callback();
    else UrlUtils.loadExtraJsList(version.js, callback, (url) => reportError(`加载main失败!${url}`));
  });
  if (version.res) {
    versions.addHashedVersionCfg(version.res);
    loadOnce(version.res, 'json', (list: any) => {
      UIResHelper.instance.parseResourceInfo(list);
      part();
    });
  } else part();
  if (!version.verFile) {
    part();
    return;
  }
  versions.addHashedVersionCfg(version.verFile);
  const read = (text: string): void => versions.addVersionConfig(readVersionFile(text));
  loadText(version.verFile, read, part, false);
}

function applyServerCfg(cfg: ServerCfg): void {
  const version = HostEnvironment.getVar('gameVersion');
  const own = version ? pickVersionCfg(cfg, version) : undefined;
  if (!own) return;
  for (const name of COPIED_KEYS) if (own[name]) HostEnvironment.updateVar(name, own[name]);
  const main = HostEnvironment.getVar('mainVersion') ?? [];
  for (const each of main) if (own.verFile) each.verFile = own.verFile;
  if (main[0] && own.verFileA) main[0].verFile = own.verFileA;
  if (main[1] && own.verFileB) main[1].verFile = own.verFileB;
  if (own.clientCfg) UserInfo.clientCfg = own.clientCfg;
}
